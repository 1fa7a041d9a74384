export { type FrameRunEvent, type RunEvent, USER_REQUEST_OPERATION } from './events'
export {
  type AnswerRequest,
  type ContinueRequest,
  ENDED_ENGINE_RUNS_KEPT,
  type HandleFacts,
  type HandleHost,
  type HandleStores,
  memoRunState,
  type NextTurn,
  type RunHandle,
  type RunKind,
  type RunView,
  type StartFacts,
  startFactsOf,
  storeHandle,
  type TakenBack,
  trackRun,
} from './handle'
export { createSideLog, type LoggedSideEvent, type SideLog, type SideWatcher } from './side-log'
export {
  INITIAL_RUN_STATE,
  isTerminalPhase,
  type ParkedForInput,
  type RunPhase,
  type RunProblem,
  type RunState,
  SIGNED_OUT_KIND,
  TASK_CANCELLED_KIND,
} from './state'
export { createRunStore, type RunStore } from './store'
