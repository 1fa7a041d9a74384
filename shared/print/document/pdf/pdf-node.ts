// The parts that the PDF writer's document is made of, as far as we use them.

export interface RunStyle {
  readonly font?: string
  readonly bold?: boolean
  readonly italics?: boolean
  readonly fontSize?: number
}

/** A piece of text in one look. */
export interface PdfRun extends RunStyle {
  readonly text: string
  readonly color?: string
  readonly background?: string
  readonly decoration?: 'lineThrough' | 'overline'
  readonly link?: string
  readonly linkToDestination?: string
  readonly sup?: boolean
  readonly sub?: boolean
}

export type Sides = readonly [left: number, top: number, right: number, bottom: number]

interface Shape {
  readonly type: 'rect' | 'line' | 'polyline'
  readonly [measure: string]: unknown
}

interface TableLines {
  readonly hLineWidth: (line: number, node: PdfNode) => number
  readonly vLineWidth: (line: number, node: PdfNode) => number
  readonly hLineColor?: (line: number, node: PdfNode) => string
  readonly vLineColor?: () => string
  readonly paddingLeft: () => number
  readonly paddingRight: () => number
  readonly paddingTop: () => number
  readonly paddingBottom: () => number
}

interface PdfTable {
  readonly widths: readonly (number | string)[]
  readonly body: readonly (readonly PdfNode[])[]
  readonly headerRows?: number
  readonly keepWithHeaderRows?: number
  readonly dontBreakRows?: boolean
}

/** The writer changes its nodes while it works: it notes in them where they came to stand. */
export interface PdfNode {
  readonly text?: string | readonly PdfRun[]
  readonly stack?: readonly PdfNode[]
  readonly columns?: readonly PdfNode[]
  readonly ul?: readonly PdfNode[]
  readonly ol?: readonly PdfNode[]
  readonly table?: PdfTable
  readonly toc?: { readonly title: PdfNode; readonly numberStyle: object; readonly _items?: readonly object[] }
  readonly image?: string
  readonly svg?: string
  readonly canvas?: readonly Shape[]
  readonly layout?: TableLines

  readonly style?: string
  readonly font?: string
  readonly fontSize?: number
  readonly bold?: boolean
  readonly italics?: boolean
  readonly color?: string
  readonly lineHeight?: number
  readonly fillColor?: string
  readonly alignment?: 'left' | 'center' | 'right'
  readonly margin?: Sides
  readonly width?: number | string
  readonly height?: number
  readonly columnGap?: number
  readonly snakingColumns?: boolean
  readonly unbreakable?: boolean
  readonly preserveLeadingSpaces?: boolean
  readonly pageBreak?: 'before'
  readonly pageOrientation?: 'portrait' | 'landscape'
  readonly start?: number
  readonly markerColor?: string
  readonly listType?: 'none'
  readonly headlineLevel?: number

  /** What links lead to. Only texts can have one. */
  readonly id?: string
  readonly tocItem?: boolean
  readonly tocMargin?: Sides
  readonly tocStyle?: string

  /** Where the writer has placed it. */
  readonly positions?: readonly { readonly pageNumber: number; readonly pageInnerHeight: number }[]
}
