import { PAGE_BRIDGE, type PagesPayload } from './manifest'
import type { PagesStamp, PagesState } from './stored'

export interface PagesInUse {
  readonly state: PagesState
  readonly core: PagesStamp
  /** Where pages are drawn from now. */
  readonly drawn: 'current' | 'previous' | 'core'
}

type Judgement =
  | { readonly status: 'wanted' }
  | { readonly status: 'current' | 'newer-bridge'; readonly version: string }
  | { readonly status: 'refused'; readonly reason: string }

/** Whether to download a signed release. With `forParts` the core's own is wanted too, for what the core leaves out. */
export function judgeRelease(
  { version, sequence, bridge }: Pick<PagesPayload, 'version' | 'sequence' | 'bridge'>,
  { state, core, drawn }: PagesInUse,
  forParts: boolean,
): Judgement {
  if (bridge > PAGE_BRIDGE) return { status: 'newer-bridge', version }
  if (drawn === 'current' && version === state.current) return { status: 'current', version }
  const isCore = drawn === 'core' && version === core.version
  if (isCore && !forParts) return { status: 'current', version }
  // It was installed and has lost files since.
  const isDamaged = drawn !== 'current' && version === state.current
  const floor = Math.max(state.sequence, core.sequence)
  if (sequence > floor || ((isCore || isDamaged) && sequence === floor)) return { status: 'wanted' }
  return { status: 'refused', reason: `the page ${version} (${sequence}) is older than the page in use (${floor})` }
}
