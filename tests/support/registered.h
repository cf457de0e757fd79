// Lets a file add a row to a table by itself, so that there is no list to keep.
#pragma once

#include "host/common/types.h"

template <class Row>
struct Registered {
  explicit Registered(Row row) { all().push_back(std::move(row)); }

  static Common::Array<Row> &all() {
    static Common::Array<Row> rows;
    return rows;
  }
};
