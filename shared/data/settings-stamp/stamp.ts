import { summarizeError } from '@quendal/kit/net-errors'
import { pageWindow } from '@quendal/kit/page-window'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'

const FAMILIES = ['knobs', 'register', 'kinds', 'admins'] as const

export type SettingsFamily = (typeof FAMILIES)[number]

/** The server's stamp of each family of settings. A stamp changes whenever anything of its family does. */
export interface SettingsStamp {
  /** Without waiting. It starts a read when one is due. */
  peek(family: SettingsFamily): string | null
  current(family: SettingsFamily): Promise<string | null>
  /** Registers the read that is under way or due, for a host that must stay alive until it ends. */
  keepFresh(register: (read: Promise<void>) => void): void
  reset(): void
}

interface SettingsStampOptions {
  readonly url: string
  readonly key: string
  /** How long the stamps stay fresh, and the least time between two logged failures. */
  readonly windowMs?: number
  readonly retryAfterMs?: number
  readonly timeoutMs?: number
  readonly now?: () => number
  readonly log?: (line: string) => void
  readonly fetch?: typeof fetch
}

async function readStamps(options: SettingsStampOptions): Promise<ReadonlyMap<SettingsFamily, string>> {
  const { url, key, timeoutMs = 5000, fetch: send = fetch } = options
  const request = {
    method: 'POST',
    headers: { apikey: key, 'Content-Profile': 'platform', 'Content-Type': 'application/json' },
    body: '{}',
    cache: 'no-store',
    signal: AbortSignal.timeout(timeoutMs),
  } as const
  const response = await send(`${url.replace(/\/$/, '')}/rest/v1/rpc/web_settings_stamp`, request)
  if (!response.ok) throw new Error(`HTTP ${response.status}`)
  const body: unknown = await response.json()
  const missing = FAMILIES.find((family) => !textFieldOf(body, family))
  if (missing) throw new Error(`the answer has no "${missing}" stamp`)
  return new Map(FAMILIES.map((family) => [family, textFieldOf(body, family)]))
}

interface State {
  /** `at` is when its read began. */
  last?: { readonly at: number; readonly stamps: ReadonlyMap<SettingsFamily, string> }
  reading?: Promise<void>
  retryAt?: number
  loggedAt?: number
}

export function createSettingsStamp(options: SettingsStampOptions): SettingsStamp {
  const { windowMs = 60_000, retryAfterMs = 10_000, now = Date.now, log = console.error } = options
  let state: State = {}
  const isRecent = (at: number | undefined) => at !== undefined && now() - at < windowMs

  /** It writes into the state that it began with, so that a read from before a reset changes nothing. */
  async function read(into: State): Promise<void> {
    const at = now()
    try {
      into.last = { at, stamps: await readStamps(options) }
    } catch (failure) {
      into.last = undefined
      into.retryAt = now() + retryAfterMs
      if (isRecent(into.loggedAt)) return
      into.loggedAt = now()
      log(
        `[settings-stamp] platform.web_settings_stamp() could not be read (${summarizeError(failure)}); every settings read loads from the database until it answers.`,
      )
    } finally {
      into.reading = undefined
    }
  }

  function reading(): Promise<void> | undefined {
    if (!isRecent(state.last?.at) && now() >= (state.retryAt ?? 0)) state.reading ??= read(state)
    return state.reading
  }

  const stampOf = (family: SettingsFamily) => (isRecent(state.last?.at) && state.last?.stamps.get(family)) || null

  return {
    peek(family) {
      void reading()
      return stampOf(family)
    },
    async current(family) {
      await reading()
      return stampOf(family)
    },
    keepFresh(register) {
      const read = reading()
      if (read) register(read)
    },
    reset() {
      state = {}
    },
  }
}

let ofServer: SettingsStamp | null | undefined

/** The stamp of a server that has the database's address and secret key. Null in every page. */
export function serverSettingsStamp(): SettingsStamp | null {
  if (ofServer !== undefined) return ofServer
  const environment = pageWindow() ? undefined : fieldOf(fieldOf(globalThis, 'process'), 'env')
  const [url, key] = [
    textFieldOf(environment, 'ORVEK_DATABASE_URL'),
    textFieldOf(environment, 'ORVEK_DATABASE_SECRET_KEY'),
  ]
  ofServer = url && key ? createSettingsStamp({ url, key }) : null
  return ofServer
}
