export interface Size {
  readonly width: number
  readonly height: number
}

/** Whole pixels: of the screen for windows and displays, of the window's content for views. */
export interface Bounds extends Size {
  readonly x: number
  readonly y: number
}

export interface Display {
  readonly bounds: Bounds
  /** The display without the desktop's own panels. */
  readonly workArea: Bounds
}

export interface Displays {
  primary(): Display
  /** The display on which most of the rectangle lies, else the nearest. */
  matching(bounds: Bounds): Display
}
