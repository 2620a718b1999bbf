/*
 * Runs the tutorial engine on small JSON scripts, against a scene that notes what it is asked to
 * do. Play parses the steps, hands them to the TutorialManager together with the stored progress,
 * registers the scene for both provider roles and starts. The tests then fire conditions, tap or
 * wait, and compare the notes. Reading the notes empties them, so an expectation covers what has
 * happened since the last look, in order.
 */
#include "core/theme/theme.h"
#include "data/models/tutorial_models.h"
#include "platform/record/record_json.h"
#include "platform/ui/canvas.h"
#include "support/ui_driver.h"
#include "tutorial/actionable_object.h"
#include "tutorial/tutorial_config.h"
#include "tutorial/tutorial_manager.h"

namespace ludo {
namespace {

using Condition = ETutorialStepCondition;

// A scene that records what the tutorial asks it to do.
struct NotingScene : Component, ITutorialCommonFunctionalityProvider, ITutorialGameFunctionalityProvider {
  std::string notes;
  TutorialBubbleRequest bubble;
  // Runs inside DoNextGameMove, so a test can fire a condition while the engine is still carrying
  // out the start actions of a step.
  std::function<void()> onMove;

  // Keeps the whole request, so that a test can check its colour and call its button's callback
  // itself.
  void ShowBubble(const TutorialBubbleRequest& request) override { notes += "say:" + (bubble = request).text + " "; }
  void HideBubble() override { notes += "hide "; }
  // There is no hand object to give back, so the engine has to cope with a null pointer here.
  SceneObject* ShowHand(SceneObject& target, bool) override { return notes += "hand:" + target.Name() + " ", nullptr; }
  void RemovePointer(SceneObject*) override {}
  void SendTutorialStepEvent(int, const std::string&, ETutorialStepType) override {}
  void TutorialStepReached(int order) override { notes += "reached:" + std::to_string(order) + " "; }
  // The last step is noted as "passed", an earlier one as "saved".
  void TutorialStepCompleted(int order, bool isLast) override { notes += (isLast ? "passed:" : "saved:") + std::to_string(order) + " "; }
  void ShowBoardPath() override {}
  void ShowBoardChest(bool) override {}
  void HideBoardPath() override {}
  void ShakeCamera() override {}
  void DoNextGameMove(int dice, int token) override {
    notes += "move:" + std::to_string(dice) + "," + std::to_string(token) + " ";
    if (onMove) onMove();
  }
};

class TutorialEngineTest : public AppTest {
 protected:
  // Wraps the steps in a whole script and sends it through the record reader and TutorialData, so
  // the tests also cover how the text is read.
  static DataList<TutorialStepData> Steps(const std::string& steps) {
    TutorialData script;
    script.Init(*ReadRecord<TutorialDataModel>(R"({"steps": [)" + steps + "]}"));
    return script.steps;
  }
  // The default of -1 for both orders means that no step has been completed or reached yet. The
  // scene is registered before StartTutorial because a step that needn't wait calls it during the
  // start.
  void Play(const std::string& steps, int completed = -1, int reached = -1) {
    tutorial.InitTutorial(Steps(steps), completed, reached, false);
    tutorial.InitTutorialFunctionalityProvider(scene, scene);
    tutorial.StartTutorial();
  }
  // What the scene was asked for since the last look.
  std::string Asked() { return std::exchange(scene.notes, ""); }
  // Also returns notes that were made before the trigger and not yet read, such as those of Play
  // itself.
  std::string After(Condition condition) { return tutorial.TriggerEvent(condition), Asked(); }

  NotingScene& scene = SceneObject::New("Scene").Add<NotingScene>();
  TutorialManager& tutorial = *TutorialManager::Instance();
};

TEST_F(TutorialEngineTest, AScriptIsReadLeniently) {
  // Words that aren't known are dropped and don't spoil the step: "Huge" falls back to the default
  // bubble, while "ReRollActivated" and the empty string vanish. The repeated diceRoll counts
  // once. Among the end conditions, the bare 7, true and the object without a type are left out,
  // and the 3 stays with its diceRoll.
  const auto step = Steps(R"({"bubble": {"bubbleType": "Huge"}, "startConditions": ["ReRollActivated", "", "diceRoll", "diceRoll"],
                              "endConditions": ["tokenMove", {"type": "diceRoll", "value": 3}, 7, true, {"value": 1}]})")[0];
  EXPECT_EQ(step->bubble->bubbleType, ETutorialBubbleType::Default);
  EXPECT_FALSE(step->bubble->tutorialButton || step->hand || step->actionableObject);
  EXPECT_EQ(step->startConditions, (TutorialConditions{{Condition::DiceRoll, {}}}));
  EXPECT_EQ(step->endConditions, (TutorialConditions{{Condition::TokenMove, {}}, {Condition::DiceRoll, JsonValue::Parse("3")}}));
}

TEST_F(TutorialEngineTest, StepsBeginHideAndEndByAllTheirConditions) {
  // Fired before Play, so it must not count. Otherwise the turnStart below would complete the
  // start conditions of step 0.
  tutorial.TriggerEvent(Condition::StartGame);
  Play(R"({"order": 0, "startConditions": ["startGame", "turnStart"], "diceValue": 6, "onStart": ["dance", "startNextGame", "doNextMove"],
           "actionableObject": {"target": "Token_12"}, "bubble": {"bubbleText": "a"}, "tutorialHideConditions": ["diceClick"],
           "endConditions": ["diceRoll"]},
          {"order": 1, "isCheckpoint": true, "startConditions": ["turnStart"], "endConditions": ["endStep"],
           "bubble": {"bubbleText": "b", "color": "#FF0000", "button": {"action": "endStepOnClick"}}})");
  EXPECT_EQ(After(Condition::TurnStart) + After(Condition::TurnStart), "") << "what came before the start is forgotten";
  EXPECT_FALSE(tutorial.CanPlayGameNextStep());
  // The move takes its dice from diceValue, 6, and its token from the digits at the end of the
  // target's name, Token_12. It comes before the bubble. The unknown action "dance" does no harm.
  EXPECT_EQ(After(Condition::StartGame), "reached:0 move:6,12 say:a ");
  // Step 1 waits for turnStart too, but this one comes while step 0 still waits for its diceRoll,
  // and it isn't kept: step 1 needs another turnStart below.
  EXPECT_EQ(After(Condition::TurnStart), "");
  EXPECT_EQ(After(Condition::DiceClick), "hide ");
  After(Condition::DiceRoll);
  // Between two steps the game may go on by itself. While step 0 was still waiting for its start,
  // it might not.
  EXPECT_TRUE(tutorial.CanPlayGameNextStep());
  EXPECT_EQ(After(Condition::TurnStart), "reached:1 say:b ");
  EXPECT_EQ(scene.bubble.color, Color::Hex(0xFF0000));
  scene.bubble.buttonClick();
  EXPECT_EQ(Asked(), "hide passed:1 ");
  EXPECT_FALSE(tutorial.IsTutorialActive());
}

TEST_F(TutorialEngineTest, NoWaitLeavesAStepUnableToEnd) {
  // Ends step 2 from within its own start action, before its bubble has been shown.
  scene.onMove = [&] { tutorial.TriggerEvent(Condition::DiceRoll); };
  // Step 0 ends by time alone, step 1 ends before its delay of 5 seconds is over, and step 2 ends
  // during its own move. So neither bubble that says "never" may appear, not even later.
  Play(R"({"order": 0, "duration": 2},
          {"order": 1, "startConditions": ["turnStart"], "delay": 5, "bubble": {"bubbleText": "never"}, "endConditions": ["tokenMove"]},
          {"order": 2, "onStart": ["doNextMove"], "bubble": {"bubbleText": "never"}, "endConditions": ["diceRoll"]},
          {"order": 3, "isCheckpoint": true, "bubble": {"bubbleText": "late", "delay": 1}})");
  EXPECT_EQ(After(Condition::TurnStart), "reached:0 ");
  Wait(2.1);
  EXPECT_EQ(Asked(), "reached:1 ") << "what happened during the timed step counts for the next";
  // Without a diceValue and a target, the move gets 0 and -1.
  EXPECT_EQ(After(Condition::TokenMove), "hide reached:2 move:0,-1 hide reached:3 ");
  // This tap comes before the last bubble is shown, so it must not end the step. The 6 seconds
  // that follow also outlast the delay of step 1, whose bubble would show up here if it were still
  // pending.
  TapAt({5, 5});
  Wait(6);
  EXPECT_EQ(Asked(), "say:late ");
  TapAt({5, 5});
  EXPECT_EQ(Asked(), "hide passed:3 ");
  EXPECT_TRUE(tutorial.WorldTouchesEnabled());
}

constexpr const char* ResumedSteps =
    R"({"order": 5}, {"order": 6, "startConditions": ["startGame"], "ignoreConditionsIfAlreadyStarted": true},
                                        {"order": 7, "skipConditions": ["skipFirstMatch", "wait"]}, {"order": 8, "skipConditions": ["skipFirstMatch"]})";

TEST_F(TutorialEngineTest, TheStepThatWasInterruptedBeginsWithoutItsConditions) {
  // Step 5 is completed and step 6 was reached, so step 6 was interrupted. Its flag lets it begin
  // without another startGame.
  Play(ResumedSteps, 5, 6);
  EXPECT_EQ(Asked(), "reached:6 ");
}

TEST_F(TutorialEngineTest, SkippingCompletesTheFirstStepWhoseReasonsAreAllGiven) {
  // Now step 7 was reached but 5 is still the last one completed. Step 6 comes next, isn't the one
  // that was interrupted, and so waits for startGame.
  Play(ResumedSteps, 5, 7);
  EXPECT_EQ(Asked(), "");
  EXPECT_FALSE(tutorial.SkipTutorialSteps(Condition::PlayClick));
  // Step 7 also asks for "wait", so one reason isn't enough for it. Step 8 is the first whose list
  // is complete, and as the last step it is noted as passed.
  EXPECT_TRUE(tutorial.SkipTutorialSteps(Condition::SkipFirstMatch));
  EXPECT_EQ(Asked(), "reached:8 passed:8 ");
}

TEST_F(TutorialEngineTest, OnlyTheStepsTargetTakesTapsAndWhatWasLiftedGoesBack) {
  SceneObject &canvas = Canvas::New(Scenes::Root()).Object(), &controls = theme::Fill(canvas, "Controls");
  TutorialConfig::Build(canvas, controls);
  std::string tapped;
  const auto addButton = [&](std::string name, float y) -> SceneObject& {
    Button& button = theme::TextButton(controls, name, Tone::Green);
    button.Object().Rect().SetAnchoredPosition({0, y});
    button.onClick.Add({this, [&tapped, name] { tapped += name; }});
    return button.Object();
  };
  // A destroyed object that had the same key must not be found in place of the button that is
  // added next.
  addButton("Gone", 0).Add<UIActionableObject>().SetKey("Go");
  Find("Gone")->DestroyNow();
  SceneObject &go = addButton("Go", 200), &token = SceneObject::New("Token");
  addButton("Other", -200);
  go.Add<UIHighlightActionableObject>([&](auto& target) { target.key = "Go", target.images = {go}, target.defaultSortingOrder = 10; });
  SpriteRenderer &ground = token.Add<SpriteRenderer>(), &flag = token.AddChild("Flag").Add<SpriteRenderer>();
  ground.layer = SortingLayer::Background;
  flag.layer = SortingLayer::Decorations;
  WorldHighlightActionableObject::AddTo(token, "Token_0");
  // The buttons sit 200 above and below the middle of the screen, at 960 + 200 = 1160 and 960 -
  // 200 = 760. The result names those that took the tap, and adds "+board" if touches may reach
  // the world.
  const auto tapBoth = [&] {
    for (float y : {1160.0F, 760.0F}) TapAt({540, y});
    return std::exchange(tapped, "") + (tutorial.WorldTouchesEnabled() ? "+board" : "");
  };

  // "Nothing" is the key of no object here. It must be passed over without an error.
  Play(R"({"order": 0, "actionableObject": {"target": "Go"}, "hand": {"target": "Go"}, "highlightObjects": ["Go", "Token_0", "Nothing"],
           "endConditions": ["endStep"]},
          {"order": 1, "actionableObject": {"target": "Token_0"}, "endConditions": ["endStep"]}, {"order": 2, "endConditions": ["endStep"]})");
  EXPECT_EQ(Asked(), "reached:0 hand:Go ");
  EXPECT_EQ(tapBoth(), "Go");
  EXPECT_TRUE(IsShown("Overlay"));
  // The button gets a canvas of its own while it is lifted, one above its default order of 10.
  EXPECT_EQ(go.Get<Canvas>()->sortingOrder, 11);
  EXPECT_EQ(std::pair(ground.layer, flag.layer), std::pair(SortingLayer::Highlight_Background, SortingLayer::Highlight_Default));
  // Step 1 targets a world object, so the board takes taps and the buttons don't. Step 2 has no
  // target, so nothing does. After the last step everything does again.
  for (const char* takesTaps : {"+board", "", "GoOther+board"}) {
    After(Condition::EndStep);
    EXPECT_EQ(tapBoth(), takesTaps);
  }
  // The canvas that lifted the button is gone, and the sprites are back on the layers they had
  // before.
  EXPECT_FALSE(IsShown("Overlay") || go.Get<Canvas>());
  EXPECT_EQ(std::pair(ground.layer, flag.layer), std::pair(SortingLayer::Background, SortingLayer::Decorations));
  EXPECT_EQ(errors, std::vector<std::string>{});
}

}  // namespace
}  // namespace ludo
