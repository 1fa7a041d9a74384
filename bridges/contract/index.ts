// Every channel between pages and the desktop process. Bridge scripts, handlers and pages all import this,
// so it knows neither the DOM nor Node.
import type { BuiltAsks, BuiltEvents } from './built'
import type { FirstScreenAsks, FirstScreenEvents } from './first-screen'
import type { ScreenAsks } from './screens'
import type { StripAsks, StripEvents } from './strip'

export {
  BUILT_METHODS,
  type BuiltBridge,
  type BuiltSession,
  type KeptAnswer,
  type PagesMessage,
} from './built'
export { isChatKey, type Tells } from './chat'
export {
  FIRST_SCREEN_METHODS,
  type FirstScreenBridge,
  type FirstScreenMode,
  type FirstScreenPage,
  type FirstScreenState,
  type HomeApp,
  type HomeStarter,
  type ListedApp,
  type ProblemLine,
} from './first-screen'
export {
  SCREEN_NAMES,
  SCREENS_METHODS,
  type ScreenName,
  type ScreenPage,
  type ScreensBridge,
  type SignInChoices,
} from './screens'
export {
  ACCOUNT_EXISTS,
  type CodeType,
  EMAIL_INVALID,
  EMAIL_NOT_CONFIRMED,
  PASSWORD_TOO_WEAK,
  type ProviderChoice,
  type Refusal,
} from './sign-in'
export { type ListBox, STRIP_METHODS, type StripBridge, type StripRow, type StripState } from './strip'

/** What pages ask of the desktop process. */
export type Asks = FirstScreenAsks & ScreenAsks & StripAsks & BuiltAsks

/** What the desktop process sends to pages. */
export type Events = FirstScreenEvents & StripEvents & BuiltEvents
