#include "interface/hotspot_table.h"

#include <gtest/gtest.h>

#include "host/system/virtual_system.h"
#include "tests/support/host_formats.h"

namespace Kestravel {
namespace {

struct HotspotTable : testing::Test {
  HotspotTable() {
    maskTable[256 + 7] = 3;
    mask.fillRect({400, 100, 500, 200}, 7);
    std::copy_n(" lamp", 5, &names[3 * 41]);

    metadata[13796 + 3] = kLook;
    metadata[13796 + 4] = 9;
    put(13817 + 3 * 4, 450, -2);
    put(13901 + 3 * 4, 460, 120);
    metadata[13985 + 3] = 5;
    put(14006 + (3 * 8 + kGive - 1) * 4, 301, 1);
    put(14678 + (120 * 21 + 20) * 4, 302, 2);
    put(24842 + (120 * 21 + 20) * 4, 303, 3);
  }

  void put(size_t at, uint16 first, uint16 second) {
    for (const int value : {first & 255, first >> 8, second & 255, second >> 8}) metadata[at++] = value;
  }
  bool load() { return table.load(maskTable, metadata, names); }
  int itemAt(int x, int y) const { return table.resolveItemAt(mask, x - 384, y, 384, 0); }

  VirtualSystem system;
  Bytes maskTable = Bytes(512), metadata = Bytes(35006), names = Bytes(5 * 41);
  Graphics::ManagedSurface mask{1024, 480, Graphics::PixelFormat::createFormatCLUT8()};
  SceneHotspotTable table;
};

TEST_F(HotspotTable, ReadsAnItemsRecords) {
  ASSERT_TRUE(load());
  EXPECT_EQ(table.itemName(3), " lamp");
  EXPECT_EQ(table.itemName(20), "");
  EXPECT_EQ(table.itemDefaultStrip(3), kLook);
  EXPECT_EQ(table.itemDefaultStrip(4), kWalk);
  EXPECT_EQ(table.actionTarget(3).walk, Common::Point(450, -2));
  EXPECT_EQ(table.actionTarget(3).look, Common::Point(460, 120));
  EXPECT_EQ(table.actionTarget(3).facing, 5);
  EXPECT_EQ(table.verbActionRecord(3, kGive).handler, 301);
  EXPECT_EQ(table.verbActionRecord(3, kGive).mode, 1);
  EXPECT_EQ(table.verbActionRecord(4, 0).handler, 0);  // the same index
}

TEST_F(HotspotTable, TakesOnlyWholeRelationTablesAndMakesTheOthers) {
  const struct {
    size_t size;
    int use, give;
  } kCases[] = {{35006, 302, 303}, {35005, 302, 0}, {24842, 302, 0}, {24841, 0, 0}, {14678, 0, 0}};
  for (const auto &row : kCases) {
    SCOPED_TRACE(row.size);
    metadata.resize(row.size);
    ASSERT_TRUE(load());
    EXPECT_EQ(table.relationActionRecord(120, 20, kUseWith).handler, row.use);
    EXPECT_EQ(table.relationActionRecord(120, 20, kGiveTo).handler, row.give);
    table.setRelationActionHandler(55, 4, kGiveTo, 320);
    table.setRelationMovementMode(55, 4, kGiveTo, 1);
    EXPECT_EQ(table.relationActionRecord(55, 4, kGiveTo).handler, 320);
    EXPECT_EQ(table.relationActionRecord(55, 4, kGiveTo).mode, 1);
    EXPECT_EQ(table.relationActionRecord(54, 25, kGiveTo).handler, 0);  // the same index
    EXPECT_EQ(table.relationActionRecord(55, 4, kUseWith).handler, 0);
  }
}

TEST_F(HotspotTable, AsksOverridesThenTheMaskThenFallbacks) {
  ASSERT_TRUE(load());
  table.addFallbackRectHotspot(5, {390, 90, 600, 300});
  table.addFallbackRectHotspot(6, {550, 90, 2000, 600});
  table.addOverrideRectHotspot(1, {440, 100, 460, 120});
  table.addOverrideRectHotspot(2, {450, 100, 470, 120});
  EXPECT_EQ(itemAt(445, 110), 1);
  EXPECT_EQ(itemAt(455, 110), 2);
  EXPECT_EQ(itemAt(470, 110), 3);
  EXPECT_EQ(itemAt(500, 110), 5);
  EXPECT_EQ(itemAt(560, 110), 6);
  EXPECT_EQ(itemAt(389, 110), 0);
  EXPECT_EQ(itemAt(1024, 110), 0);
  EXPECT_EQ(itemAt(560, 480), 0);

  table.setOverrideRectHotspot(2, {480, 100, 490, 120});
  EXPECT_EQ(itemAt(455, 110), 1);
  EXPECT_EQ(itemAt(485, 110), 2);
  table.setOverrideRectHotspot(2, {});
  EXPECT_EQ(itemAt(485, 110), 3);
}

TEST_F(HotspotTable, ChangesLastUntilTheNextLoad) {
  ASSERT_TRUE(load());
  table.setItemName(3, "torch");
  table.setActionTarget(3, {1, 2}, {3, 4});
  EXPECT_EQ(table.actionTarget(3).facing, 5);
  table.setActionInteraction(3, {5, 6}, 2);
  EXPECT_EQ(table.actionTarget(3).look, Common::Point(3, 4));
  table.setVerbActionHandlerByGlobalRecordIndex(3 * 8 + kGive, 400);
  table.setVerbMovementModeByGlobalRecordIndex(169, 1);
  table.addOverrideRectHotspot(1, {0, 0, 1024, 480});
  EXPECT_EQ(table.itemName(3), "torch");
  EXPECT_EQ(table.verbActionRecord(3, kGive).handler, 400);

  ASSERT_TRUE(load());
  EXPECT_EQ(table.itemName(3), " lamp");
  EXPECT_EQ(table.actionTarget(3).walk, Common::Point(450, -2));
  EXPECT_EQ(table.verbActionRecord(3, kGive).handler, 301);
  EXPECT_EQ(itemAt(450, 150), 3);
}

TEST_F(HotspotTable, IsEmptyAfterAFailedLoad) {
  ASSERT_TRUE(load());
  metadata.resize(14677);
  EXPECT_FALSE(load());
  maskTable.resize(511);
  EXPECT_FALSE(load());
  EXPECT_EQ(system.warnings,
            (Common::Array<Common::String>{"Scene metadata is too short for hotspot action tables",
                                           "Scene palette map block is too short for hotspot color map"}));
  table.setRelationActionHandler(1, 1, kUseWith, 9);
  EXPECT_EQ(itemAt(450, 150), 0);
  EXPECT_EQ(table.itemName(3), "");
  EXPECT_EQ(table.verbActionRecord(3, kGive).handler, 0);
  EXPECT_EQ(table.relationActionRecord(1, 1, kUseWith).handler, 0);
}

TEST_F(HotspotTable, MarksTheNamedItemsInView) {
  ASSERT_TRUE(load());
  table.setItemName(3, "Duz%s lamp");
  table.setItemName(1, "out of view");
  table.addOverrideRectHotspot(1, {0, 0, 100, 100});
  table.addOverrideRectHotspot(2, {600, 0, 700, 100});
  Common::Array<Graphics::HotspotInfo> markers;
  table.getHotspotPositions(markers, mask, 384, 0);
  ASSERT_EQ(markers.size(), 1u);
  EXPECT_EQ(markers[0].position, Common::Point(450 - 384, 150));
  EXPECT_TRUE(markers[0].caption == U"Duz's lamp");
}

}  // namespace
}  // namespace Kestravel
