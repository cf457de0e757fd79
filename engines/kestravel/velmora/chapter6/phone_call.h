// Sushi's call to Verudoduz, which sets up the last meeting.
#pragma once

#include <optional>

#include "velmora/chapter6/finale_story.h"
#include "velmora/chapter6/phone_window.h"
#include "velmora/chapter6/sushi_at_desk.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

struct PhoneCall : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static constexpr uint16 kCall = 83, kCallAnswers = 93;
  static constexpr Speaker kSushi = kPartner, kVerudoduz = kSecondPartner, kUnseenVoice = kThirdPartner;

  void listenToCall() {
    exchange(kCall, 5);
    then([this] { turnSushiToPhone(); });
    then([this] { say(kCallAnswers, 6, kSushi); });
    then([this] { turnSushiToPlayer(); });
    then([this] {
      say(kCallAnswers, 7, kSushi);
      exchange(kCall, 8);
      say(kCall, 9);
    });
    then([this] { turnSushiToPhone(); });
    then([this] { callVerudoduz(); });
    then([this] { turnSushiToPlayer(); });
    then([this] {
      say(kCallAnswers, 18, kSushi);
      exchange(kCall, {19, 25});
    });
    then([this] {
      finale.finalMeetingCalled = kErrandBegun;
      _sushi.returnToComputer();
      leaveRoom(Place::kFinaleMainStreetFromHotel);
    });
  }

  void callVerudoduz() {
    _phone.emplace();
    watchPassage();
    then([this] { talkOnPhone({10, 12}); });
    watchPassage();
    then([this] { talkOnPhone({13, 15}); });
    watchPassage();
    then([this] {
      talkOnPhone({16, 16});
      say(kCall, 17, kUnseenVoice);
      say(kCallAnswers, 17, kVerudoduz);
    });
    watchPassage();
    then([this] { _phone.reset(); });
  }

  void watchPassage() {
    then([this] { _phone->playNextPassage(now()); });
    waitUntil([this] { return !_phone->playing(); });
  }

  void talkOnPhone(Lines lines) {
    for (int line = lines.first; line <= lines.last; ++line) {
      say(kCall, line, kVerudoduz);
      say(kCallAnswers, line, kSushi);
    }
  }

  void turnSushiToPlayer() {
    _sushi.turnToPlayer();
    waitUntil([this] { return !_sushi.turning(); });
  }

  void turnSushiToPhone() {
    _sushi.turnToPhone();
    waitUntil([this] { return !_sushi.turning(); });
  }

  SushiAtDesk _sushi{_random, _audio};
  std::optional<PhoneWindow> _phone;
};

}  // namespace Kestravel::Velmora
