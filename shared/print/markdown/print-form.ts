// What the converter can't print by itself, such as a diagram or a chart, is drawn for paper by whoever prints.
import type { PrintBlock } from '../page/print-block'

/** A block for which a form on paper is asked. */
export interface PrintBlockRequest {
  readonly source: 'fence' | 'artifact'
  /** The language of a fence, or the type of an artifact, in lower case. */
  readonly type: string
  readonly body: string
  /** Those of the artifact's tag, with their names in lower case. */
  readonly attributes?: Readonly<Record<string, string>>
  readonly title?: string
}

/** A drawing, as the text of an SVG document. */
export interface PrintPicture {
  readonly svg: string
  readonly alt?: string
  /** Stands below it, where the drawing itself doesn't say what it is called. */
  readonly caption?: string | undefined
}

/**
 * What stands on paper in a block's place. Its HTML is cleaned as all of the page is: classes that begin with `orvek-` or
 * `print-` stay, inline styles go. The sheet is added to the page once.
 */
export type PrintForm = (PrintBlock | PrintPicture) & { readonly css?: string }

/** Nothing leaves the block to the converter. */
export type RenderBlock = (request: PrintBlockRequest) => PrintForm | null | undefined

/** The same for forms that take time. */
export type PrepareBlock = (
  request: PrintBlockRequest,
) => PrintForm | null | undefined | Promise<PrintForm | null | undefined>

/** Equal blocks share one form. */
export const printBlockKey = ({ source, type, body }: PrintBlockRequest): string => [source, type, body].join('\0')
