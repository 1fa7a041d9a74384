import { runOwnScriptsOnly } from '@quendal/kit/own-scripts'
import type { NumberedAnswer } from '@quendal/kit/worker-queue'
import { loadMermaid } from '../..'
import type { EngineAnswer } from '../../requests'

export interface DrawingPage {
  draw(source: string): Promise<string>
  /** What the worker has told about each request. */
  readonly told: string[]
}

runOwnScriptsOnly()
const told: string[] = []

class OverheardWorker extends Worker {
  constructor(address: string | URL, options?: WorkerOptions) {
    super(address, options)
    this.addEventListener('message', ({ data: { id, answer } }: MessageEvent<NumberedAnswer<EngineAnswer>>) => {
      told.push(`${id} ${answer.at}`)
    })
  }
}
window.Worker = OverheardWorker

const page: DrawingPage = {
  draw: async (source) => (await (await loadMermaid()).render('drawing', source)).svg,
  told,
}
Object.assign(window, { drawing: page })
