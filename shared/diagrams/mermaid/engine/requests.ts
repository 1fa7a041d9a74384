import type { WorkerAnswer } from '@quendal/kit/worker-queue'
import type { MermaidConfiguration } from './library'

export interface EngineRequest {
  readonly source: string
  readonly config: MermaidConfiguration
  /** The id of the drawing. Without it, the text is only parsed. */
  readonly drawAs?: string
}

export type EngineResult = { readonly at: 'drawn'; readonly svg: string } | { readonly at: 'parsed' }
export type EngineAnswer = WorkerAnswer<EngineResult>
