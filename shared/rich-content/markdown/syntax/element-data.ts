declare module 'hast' {
  interface ElementData {
    /** The table comes from HTML, so no markdown stands behind it. */
    orvekRawHtmlTable?: boolean
    /** What a table of markdown was written as. */
    orvekTableSource?: string
  }
}

export {}
