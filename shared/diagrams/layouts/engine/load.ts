import { loadChunk } from '@quendal/kit/chunk-loading'
import { globalSlot } from '@quendal/kit/global-slot'
import { LayoutEngine, type StartEngine } from './layout-engine'

/** In a page the engine has a thread of its own, since 500 boxes take it a second. */
const startInWorker: StartEngine = async (onBreak) => {
  const [{ default: Elk }, { default: address }] = await loadChunk(() =>
    Promise.all([import('elkjs/lib/elk-api.js'), import('elkjs/lib/elk-worker.min.js?url')]),
  )
  const worker = new Worker(address)
  worker.addEventListener('error', (event) => {
    event.preventDefault()
    worker.terminate()
    onBreak(new Error(`The layout engine failed (${event.message || 'it could not load'}).`))
  })
  const elk = new Elk({ workerFactory: () => worker })
  return { layout: (graph) => elk.layout(graph), end: () => worker.terminate() }
}

const startHere: StartEngine = async () => {
  const { default: Elk } = await loadChunk(() => import('elkjs/lib/elk.bundled.js'))
  const elk = new Elk()
  return { layout: (graph) => elk.layout(graph), end: () => {} }
}

/** The page's layout engine, loaded on the first call. */
export async function loadLayoutEngine(): Promise<LayoutEngine> {
  const start = typeof Worker === 'undefined' ? startHere : startInWorker
  const engine = globalSlot('quendal.graph-canvas.layout-engine', () => new LayoutEngine(start))
  await engine.load()
  return engine
}
