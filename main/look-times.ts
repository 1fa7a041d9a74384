import { LONGEST_TIMER_MS } from './requests/read-timeout'

/** When what is on screen is compared with the platform again. */
export interface LookTimes {
  readonly everyMs: number
  /** How an app is published is not read again sooner than this, unless that is asked for. */
  readonly againAfterMs: number
}

export function lookTimes(env: NodeJS.ProcessEnv): LookTimes {
  const asked = Number(env.COMPANY_APP_LOOK_EVERY_MS) || 60_000
  const everyMs = Math.min(LONGEST_TIMER_MS, Math.max(1000, asked))
  return { everyMs, againAfterMs: Math.min(10_000, everyMs) }
}
