/*
 * Gives the tool its numbers and the functions that change them. The numbers are kept by the host
 * if it offers a hook for that, and otherwise in the state of the component. A number that nobody
 * changed falls back to the owner's default and then to the general one.
 */
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { useState } from 'react'
import { jsonViewerHost, type KeptSetting, type SettingDescriptor } from '../viewer/host'
import { DEFAULT_ARRAY_KEEP, DEFAULT_AUTO_THRESHOLD, DEFAULT_TRUNCATION } from './rules'

const FEATURE = 'data.tools'

/** How a host names the numbers that it keeps. */
const TRUNCATOR_SETTINGS = {
  threshold: { feature: FEATURE, key: 'truncator_auto_threshold' },
  lead: { feature: FEATURE, key: 'truncator_lead_chars' },
  tail: { feature: FEATURE, key: 'truncator_tail_chars' },
  keep: { feature: FEATURE, key: 'truncator_array_keep' },
  depth: { feature: FEATURE, key: 'truncator_max_depth' },
} as const

/** For as long as the tool is there. */
function useLocalSetting(_: SettingDescriptor): KeptSetting {
  // The wrapping object tells a value that was set, even to undefined, from none at all.
  const [kept, setKept] = useState<{ readonly value: unknown }>()
  return { value: kept?.value, modified: kept !== undefined, setValue: (value) => setKept({ value }) }
}

export interface TruncatorDefaults {
  defaultAutoThreshold?: number
  defaultArrayKeep?: number
  defaultMaxDepth?: number
}

export function useTruncatorSettings(defaults: TruncatorDefaults) {
  // The same hook for the tool's whole life, whatever the host registers meanwhile.
  const [useSetting] = useState(() => jsonViewerHost().useSetting ?? useLocalSetting)
  // What the host holds counts only if it was modified and is a finite number; anything else gives
  // way to the fallback.
  const number = ({ value, modified }: KeptSetting, fallback: number) =>
    modified && isFiniteNumber(value) ? value : fallback
  // These are hooks, so all five are called on every render and in the same order.
  const threshold = useSetting(TRUNCATOR_SETTINGS.threshold)
  const lead = useSetting(TRUNCATOR_SETTINGS.lead)
  const tail = useSetting(TRUNCATOR_SETTINGS.tail)
  const keep = useSetting(TRUNCATOR_SETTINGS.keep)
  const depth = useSetting(TRUNCATOR_SETTINGS.depth)
  // A kept 0 says that there is no limit.
  const maxDepth = number(depth, defaults.defaultMaxDepth ?? 0)
  return {
    values: {
      autoThreshold: number(threshold, defaults.defaultAutoThreshold ?? DEFAULT_AUTO_THRESHOLD),
      leadChars: number(lead, DEFAULT_TRUNCATION.leadChars),
      tailChars: number(tail, DEFAULT_TRUNCATION.tailChars),
      arrayKeepN: number(keep, defaults.defaultArrayKeep ?? DEFAULT_ARRAY_KEEP),
      maxDepth: maxDepth > 0 ? maxDepth : undefined,
    },
    set: {
      autoThreshold: threshold.setValue,
      leadChars: lead.setValue,
      tailChars: tail.setValue,
      arrayKeepN: keep.setValue,
      // No limit is stored as 0 and not as undefined: a 0 is a finite number and so wins over a
      // defaultMaxDepth of, say, 3.
      maxDepth: (limit: number | undefined) => depth.setValue(limit ?? 0),
    },
  } as const
}
