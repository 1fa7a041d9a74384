// Between the print view and the window layer: the engine itself reads neither paper nor margins from a page.

/** The sheet that a page prints on, in millimetres. What it leaves open is the printer's or the person's choice. */
export interface PrintPaper {
  readonly size?: { readonly width: number; readonly height: number }
  /** Turns the paper that is chosen anyway. */
  readonly landscape?: boolean
  readonly margins?: { readonly top: number; readonly right: number; readonly bottom: number; readonly left: number }
}

/** Sent on the window just before a print, which it holds for alone. Its detail is the paper as JSON. */
export const PRINT_PAPER_EVENT = 'orvek-print-paper'
