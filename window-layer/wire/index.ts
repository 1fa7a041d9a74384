// What the desktop process and a host say to each other. Every rule that is not the engine's lives in `../core`.
export type { Boxed, FromBridge, ToBridge } from './bridge'
export { isWithinDocument, withoutFragment } from './fragments'
export type {
  FromHost,
  KeyQuestion,
  NavigationQuestion,
  NavigationVerdict,
  OwnFileVerdict,
  SystemState,
  WindowState,
} from './from-host'
export { LastPress } from './last-press'
export { describeLoadError, LOAD_ERRORS, type LoadErrorName } from './load-errors'
export { isLocalAddress, isOwnAddress, OWN_ORIGIN, OWN_SCHEME, toEngineAddress, toPortAddress } from './own-scheme'
export { type AnswerOf, type ContentOf, type Handlers, messageOf, Peer } from './peer'
export type {
  EditCommand,
  KeyringAnswer,
  Keys,
  NamesItself,
  PageMaking,
  ProfilePlace,
  ShownItem,
  ShownRow,
  StartSettings,
  ToHost,
  WindowCommand,
  WindowMaking,
} from './to-host'

import type { FromHost } from './from-host'
import type { Handlers, Peer } from './peer'
import type { ToHost } from './to-host'

/** The host, as the desktop process talks to it. */
export type Host = Pick<Peer<ToHost, FromHost>, 'tell' | 'ask'>

/** The desktop process, as a host talks to it. */
export type Desktop = Pick<Peer<FromHost, ToHost>, 'tell' | 'ask'>

/** The handlers of all messages about one subject, such as "window". */
export type HandlersOf<Table, Subject extends string> = Pick<Handlers<Table>, keyof Table & `${Subject}.${string}`>
