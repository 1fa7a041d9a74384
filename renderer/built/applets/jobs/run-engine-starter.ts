import type { OrvekTransport } from '@quendal/backend/transport'
import type { PageConnection } from '@quendal/data/page/connect-page'

/** Starts runs on the page's run engine, which loads with the first. */
export interface RunEngineStarter {
  start(request: unknown): Promise<unknown>
  answer(request: unknown): Promise<unknown>
}

export interface RunEngineStarterOptions {
  readonly transport: OrvekTransport
  readonly onChangeReceipt?: PageConnection['onChangeReceipt']
}

export function runEngineStarter(_options: RunEngineStarterOptions): RunEngineStarter {
  const refuse = () => Promise.reject(new Error('Jobs cannot be run from an Applet yet.'))
  return { start: refuse, answer: refuse }
}
