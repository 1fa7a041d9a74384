// What layouts are told of a graph. A canvas's own boxes and lines fit these types as they are.

export interface Point {
  readonly x: number
  readonly y: number
}

export interface Size {
  readonly width: number
  readonly height: number
}

export interface Box extends Point, Size {}

/** What a graph is shown in, in screen pixels. */
export interface Frame extends Size {
  /** Parts of the frame that something else covers, counted from its corner. */
  readonly keepOut?: readonly Box[]
}

export interface GraphNode {
  readonly id: string
  readonly type?: string | undefined
  /** Counted from the corner of the group it lies in. */
  readonly position: Point
  readonly parentId?: string | undefined
  readonly width?: number | undefined
  readonly height?: number | undefined
  /** Known once the canvas has drawn the box. */
  readonly measured?: Partial<Size> | undefined
  readonly hidden?: boolean | undefined
  readonly data?: Readonly<Record<string, unknown>> | undefined
}

export interface GraphEdge {
  readonly id: string
  readonly source: string
  readonly target: string
  readonly data?: Readonly<Record<string, unknown>> | undefined
}

export interface SizedNode extends Size {
  readonly id: string
}

export interface Link {
  readonly source: string
  readonly target: string
}

/** Where the top left corner of each box stands, by its id. Boxes that found no place are missing. */
export type Positions = ReadonlyMap<string, Point>
