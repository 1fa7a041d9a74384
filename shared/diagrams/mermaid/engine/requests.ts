import type { MermaidConfiguration } from './library'

export interface EngineRequest {
  readonly source: string
  readonly config: MermaidConfiguration
  /** The id of the drawing. Without it, the text is only parsed. */
  readonly drawAs?: string
}

/** A worker answers one request at a time. First it says that it has loaded all that the text needs. */
export type EngineAnswer =
  | { readonly at: 'begun' }
  | { readonly at: 'drawn'; readonly svg: string }
  | { readonly at: 'parsed' }
  | { readonly at: 'failed'; readonly message: string; readonly code?: string }

/** An answer belongs to the request of the same number. */
interface Numbered {
  readonly id: number
}

export interface NumberedRequest extends Numbered {
  readonly request: EngineRequest
}

export interface NumberedAnswer extends Numbered {
  readonly answer: EngineAnswer
}
