import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BuildSettings, type LocalTrust, localSettings } from '@quendal/settings'
import { createFetch } from '@quendal/window-layer/requests/fetch'
import { localTrust } from './certificates'
import { controlClient } from './control/client'
import type { Control } from './control/contract'
import { type HostLabel, originOf } from './hosts'
import type { PlatformOptions } from './platform'
import type { Order } from './process/messages'
import { type PlatformProcess, startProcess } from './process/parent'

export type { Fault, FaultAnswer } from './control/contract'

export interface Platform {
  readonly port: number
  readonly settings: BuildSettings & { readonly localTrust: LocalTrust }
  /** Reaches the platform's hosts and trusts its certificate. It keeps no cookies. */
  readonly fetch: typeof fetch
  /** Served as it is at `settings.releaseSite`. */
  readonly releasesFolder: string
  /** Works while the platform is offline too. */
  readonly control: Control
  /** The origin of any of its hosts, such as a company's. */
  origin(label: HostLabel): string
  /** Cuts every connection and refuses new ones. Everything it knows stays, and so does its port. */
  goOffline(): Promise<void>
  goOnline(): Promise<void>
  /** Ends the process without warning. Only a data folder outlives that. */
  kill(): Promise<void>
  stop(): Promise<void>
}

/** Starts a platform in a process of its own, which ends with this one. By default: any free port, all in memory. */
export const startPlatform = (options: Partial<PlatformOptions> = {}) => startPlatformIn(startProcess(), options)

/** Starts a platform in a process that may have run another before. That one is closed, and nothing of it is left. */
export async function startPlatformIn(
  child: PlatformProcess,
  options: Partial<PlatformOptions> = {},
): Promise<Platform> {
  const trust = await localTrust()
  const releasesFolder = options.releasesFolder ?? (await mkdtemp(join(tmpdir(), 'orvek-releases-')))
  const end = async (signal: 'SIGTERM' | 'SIGKILL') => {
    await child.end(signal)
    if (!options.releasesFolder) await rm(releasesFolder, { recursive: true, force: true })
  }
  const order = async (order: Order) => {
    const answer = await child.ask(order)
    if ('error' in answer) throw new Error(answer.error)
    return answer.value
  }
  const opening = order({ kind: 'open', options: { ...options, port: options.port ?? 0, releasesFolder } })
  const port = await opening.then(Number, async (error) => {
    await end('SIGKILL')
    throw error
  })
  const settings = { ...localSettings(port), localTrust: trust }
  return {
    port,
    settings,
    fetch: createFetch(trust),
    releasesFolder,
    control: controlClient((call) => child.ask({ kind: 'control', call })),
    origin: (label) => originOf(label, settings.web),
    goOffline: async () => void (await order({ kind: 'network', on: false })),
    goOnline: async () => void (await order({ kind: 'network', on: true })),
    kill: () => end('SIGKILL'),
    stop: () => end('SIGTERM'),
  }
}
