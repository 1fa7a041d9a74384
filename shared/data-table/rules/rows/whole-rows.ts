interface RowBox {
  /** Inside its frame, in pixels, as all that follows. */
  readonly height: number
  readonly frame: number
  readonly header: number
  readonly row: number
}

interface WholeRowHeight {
  readonly maxHeight: number
  readonly headerHeight: number
}

/** The greatest height at which the box cuts no row at its end; nothing where not one row fits. */
export function wholeRowHeight({ height, frame, header, row }: RowBox): WholeRowHeight | undefined {
  if (height <= 0 || row <= 0) return undefined
  const rows = Math.floor((height - header) / row)
  if (rows < 1) return undefined
  return { maxHeight: Math.ceil(Math.max(0, frame) + header + rows * row), headerHeight: Math.round(header) }
}
