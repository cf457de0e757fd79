// A made-up room of the first game for people: a box, or a figure, for each thing that the scene's actions name.
#pragma once

#include "tests/support/sample_room.h"
#include "tests/support/sample_things.h"

class FurnishedRoom : public SampleRoom {
public:
  explicit FurnishedRoom(const Kestravel::PlayableSceneConfig &config);

  const Common::Array<SampleThing> &things() const { return _things; }
  Bytes picture() const;
  SampleGame::Chunks figures() const;  // one for each layer that speaks
  SampleGame::Chunks patches() const;  // make boxes faint whose things are gone
  void drawThing(Graphics::ManagedSurface &picture, uint8 spot, bool isThere = true) const;  // its box or plate

private:
  struct Person {
    Common::Point feet;
    bool visible = true;         // from the start; these are talked to
    std::optional<uint8> chunk;  // of the layer that is his picture
    uint16 frames = 1;
  };

  Common::Point titlePlace() const;
  void placeThing(const SampleThing &thing, Common::Rect box, Kestravel::SceneActorPose stand);
  void findSpeakers();
  void spreadPeople(std::span<Person> people);
  void placeBoxes(std::span<const SampleThing> things);
  void placePeople(std::span<const SampleThing> things);

  Common::Array<SampleThing> _things;
  Common::Array<Person> _people;
};
