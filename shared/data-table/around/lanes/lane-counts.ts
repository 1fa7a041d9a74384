export interface ScopeLane {
  /** "all" is the lane of every record. */
  readonly value: string
  readonly label?: string
  /** Absent while nobody knows. */
  readonly count?: number
  readonly disabled?: boolean
}

export interface LaneRecords<Row> {
  /** Absent while they are read. */
  readonly rows?: readonly Row[] | null
  /** The lanes to which a record belongs. More than one is a mistake. */
  lanesOf(row: Row): readonly string[]
}

export type LaneCounts =
  { readonly state: 'ready'; readonly counts: ReadonlyMap<string, number> } | { readonly state: 'loading' | 'conflict' }

export const ALL_LANE = 'all'
/** Lanes of the platform's own records, which no organization counts among its own. */
const PLATFORM_PREFIX = 'platform_'

export function countLanes<Row>({ rows, lanesOf }: LaneRecords<Row>): LaneCounts {
  if (!rows) return { state: 'loading' }
  const counts = new Map<string, number>()
  for (const row of rows) {
    const lanes = new Set(lanesOf(row).filter((lane) => lane !== ALL_LANE))
    if (lanes.size > 1) return { state: 'conflict' }
    for (const lane of lanes) counts.set(lane, (counts.get(lane) ?? 0) + 1)
  }
  return { state: 'ready', counts }
}

/** Of all lanes that can be chosen; nothing while one of them is unknown. */
function countOfAll(lanes: readonly ScopeLane[], isReady: boolean): number | undefined {
  const byValue = new Map(lanes.map((lane) => [lane.value, lane]))
  const counted = [...byValue.values()].filter(
    ({ value, disabled }) => value !== ALL_LANE && !disabled && !value.startsWith(PLATFORM_PREFIX),
  )
  if (counted.length === 0) return isReady ? 0 : undefined
  return counted.reduce<number | undefined>(
    (sum, { count }) => (sum === undefined || count === undefined ? undefined : sum + count),
    0,
  )
}

/** The lanes with what is known of how many records each holds. */
export function countedLanes<Lane extends ScopeLane>(
  lanes: readonly Lane[],
  counted: LaneCounts | undefined,
): readonly Lane[] {
  const known = lanes.map((lane) => {
    if (!counted) return lane
    return { ...lane, count: counted.state === 'ready' ? (counted.counts.get(lane.value) ?? 0) : undefined }
  })
  const all = countOfAll(known, counted?.state === 'ready')
  return known.map((lane) => (lane.value === ALL_LANE ? { ...lane, count: all } : lane))
}
