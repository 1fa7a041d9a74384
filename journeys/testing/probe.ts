import type { Bounds, MenuRow } from '@quendal/window-layer/port'

export interface PageSight {
  readonly id: number
  /** Inside the window's frame, where the menu bar begins at 0. */
  readonly area: Bounds
}

interface WindowSight {
  readonly title: string
  /** Those that have a document, from the top down. */
  readonly pages: readonly PageSight[]
}

/** What a journey can ask of a running copy. It only looks: whatever changes something is a real key or press. */
export interface Probe {
  /** The windows that are shown. */
  windows(nothing: null): WindowSight[]
  evaluate(ask: { readonly page: number; readonly expression: string }): unknown
  menus(nothing: null): readonly MenuRow[]
  /** The words of the dialog that is open. */
  dialog(nothing: null): { readonly message: string; readonly buttons: readonly string[] } | null
}
