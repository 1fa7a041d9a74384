import { appletRefusal } from '@quendal/applets/contract'
import type { OrvekTransport } from '@quendal/backend/transport'
import type { AgentsClient } from '../host/ports'
import type { RunEngineStarter } from './run-engine-starter'

export interface MandateRunsClientOptions {
  readonly transport: OrvekTransport
  /** Without one, it makes an engine of its own when the first run begins. */
  readonly engine?: RunEngineStarter
}

const refuse = async () => appletRefusal('not_supported', 'Jobs cannot be run from an Applet yet.')

export const createMandateRunsClient = (_options: MandateRunsClientOptions): AgentsClient => ({
  describe: refuse,
  run: refuse,
  result: refuse,
  answer: refuse,
  rejoin: refuse,
  continue: refuse,
  stop: refuse,
  listRuns: refuse,
  createSoft: refuse,
  events: { on: () => () => {} },
})
