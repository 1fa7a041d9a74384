import { globalSlot } from '@quendal/kit/global-slot'
import { DrawingEngine } from './drawing-engine'
import type { MermaidLibrary } from './library'

const startWorker = () => new Worker(new URL('./drawing-worker.ts', import.meta.url), { type: 'module' })

/** For the capability of the same name. The page has one engine, whose worker starts with the first text. */
export const loadMermaid = async (): Promise<MermaidLibrary> =>
  globalSlot('quendal.rich-content.mermaid-engine', () => new DrawingEngine(startWorker))
