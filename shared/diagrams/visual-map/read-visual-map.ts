import { isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'

type Entries = Readonly<Record<string, unknown>>

/** A map as an agent writes it, with what the service says of it. */
export interface VisualMapRecord {
  readonly type: string
  readonly spec: Entries
  /** What the service noted when it made the map. */
  readonly receipt: Entries | null
  readonly inspectionId: string | null
  /** The service has checked how it lies. */
  readonly verified: boolean
  /** How many problems it found. */
  readonly issues: number
  readonly reviewSkipped: boolean
}

/** Nothing for what is no map. */
export function readVisualMap(value: unknown): VisualMapRecord | undefined {
  if (!isRecord(value) || !isRecord(value.spec)) return undefined
  const { spec, receipt, issues } = value
  const type = textFieldOf(value, 'type').trim() || textFieldOf(spec, 'diagram_type')
  if (!type) return undefined
  return {
    type,
    spec,
    receipt: isRecord(receipt) ? receipt : null,
    inspectionId: textFieldOf(value, 'inspection_id') || null,
    verified: value.verified === true,
    issues: isFiniteNumber(issues) && issues > 0 ? Math.floor(issues) : 0,
    reviewSkipped: value.review === 'skipped',
  }
}

export const mapTitle = ({ spec }: Pick<VisualMapRecord, 'spec'>): string | undefined =>
  textFieldOf(spec.meta, 'title').trim() || undefined
