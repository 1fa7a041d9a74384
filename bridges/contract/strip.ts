import type { BridgeOf, Methods } from './bridge'

export interface StripRow {
  readonly key: string
  readonly name: string
  readonly company: string
  /** Its face, as a `data:` address. */
  readonly icon: string | null
  /** The app of the window that asked. */
  readonly current: boolean
}

export interface StripState {
  readonly apps: readonly StripRow[]
  /** A newer version of the page arrived while it was in use, so the strip offers Reload. */
  readonly updated: boolean
}

/** The room that the open list needs, in pixels. */
export interface ListBox {
  readonly width: number
  readonly height: number
}

export interface StripAsks {
  'strip:state'(): StripState | null
  /** Opens that app in this window's place. */
  'strip:choose'(key: string): void
  'strip:add'(): void
  'strip:home'(): void
  /** Reads the window's page again, past every cache. */
  'strip:reload'(): void
  /** The strip's view grows to the box while the list is open. */
  'strip:open'(open: boolean, box?: ListBox): void
}

export interface StripEvents {
  'strip:close': []
  'strip:changed': []
}

export const STRIP_METHODS = {
  state: { ask: 'strip:state' },
  choose: { ask: 'strip:choose' },
  add: { ask: 'strip:add' },
  home: { ask: 'strip:home' },
  reload: { ask: 'strip:reload' },
  setOpen: { ask: 'strip:open' },
  onClose: { listen: 'strip:close' },
  onChanged: { listen: 'strip:changed' },
} as const satisfies Methods<StripAsks, StripEvents>

/** `myOrvekStrip` on the strip's page. */
export type StripBridge = BridgeOf<typeof STRIP_METHODS, StripAsks, StripEvents>
