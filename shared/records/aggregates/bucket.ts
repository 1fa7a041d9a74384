import type { TimeBucket } from '@quendal/data/types'

/** The key under which a drill groups by the bucket. */
export const drillKeyOf = ({ key, by }: TimeBucket) => `${key}:${by}`

/** The key under which an aggregate row carries the bucket's value, whichever kind of table it came from. */
export const storedKeyOf = ({ key, by }: TimeBucket) => `${key}_${by}`
