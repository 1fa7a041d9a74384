// What an applet's host and the applet kit know of each other.
export type {
  ActionCaller,
  ActionError,
  ActionOptions,
  ActionResult,
  AppletChannel,
  AppletRoute,
  AppletViewer,
  JobsChannel,
  MessageSending,
  PageActionRequest,
  SoftJob,
  StoredKindComponent,
  StreamMessage,
  SurfaceChannel,
} from './channel'
export {
  type AppletError,
  type AppletRefusal,
  type AppletReport,
  type AppletResult,
  appletRefusal,
  toAppletError,
} from './error'
export type {
  AnnounceRefusal,
  FrameOptions,
  InheritedFrameOptions,
  JobRunKeeper,
  JobRunView,
  JobStatus,
  LeadReceipt,
  ValueKeeper,
  WritingBoxProps,
} from './frame-host'
export {
  type AppletJob,
  type AppletLayout,
  type AppletPage,
  type AppletRecord,
  type AppletSource,
  type EntitySource,
  type KindSource,
  LAYOUT_ACCENTS,
  LAYOUT_KINDS,
  type LayoutAccent,
  type LayoutKind,
  type LayoutOptions,
  type NewTableSource,
  type TableSource,
} from './record'
export {
  CUT_OFF,
  type IntoTarget,
  type JobDescription,
  type JobInput,
  type JobInputChoice,
  type JobRunAnswer,
  type JobRunEvent,
  type JobRunRef,
  type JobRunRequest,
  type KeptJobRun,
  type KindEnvelope,
  type PastJobRun,
  type PastTurn,
  type PastTurns,
  runStatusOf,
  runStream,
} from './runs'
export type { AppletColumn, LabelledLink, TableAlias } from './tables'
export { type Trust, trustFor, trustIn } from './trust'
export { chosenWorkplaceOf, workplaceOf } from './workplace'
