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
