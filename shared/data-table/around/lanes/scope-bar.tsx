/*
 * Draws the bar that chooses which records a table is about: lanes with their counts, up to two
 * more dropdowns, and slots for grouping and actions. ScopeBar counts the records, merges the
 * result into the lanes and hands them to Lanes, which draws tabs or a dropdown. The chosen lane
 * comes in as a prop and a new one leaves through onChange. If a record is in more than one lane,
 * the counts go blank and an error box says why.
 */
import { ControlRow } from '@quendal/design-system/control-button'
import { Tabs } from '@quendal/design-system/control-tabs'
import { ErrorBox } from '@quendal/design-system/errors'
import { Building2Glyph, LayersGlyph, Rows3Glyph } from '@quendal/icons/glyphs'
import { formatCount, humanizeLabel } from '@quendal/kit/format'
import { type ReactNode, useMemo } from 'react'
import { ALL_LANE, countedLanes, countLanes, type LaneRecords, type ScopeLane } from './lane-counts'
import { ScopeDropdown, type ScopeDropdownRecord } from './scope-dropdown'

interface DrawnLane extends ScopeLane {
  readonly icon?: ReactNode
}

interface ScopeBarProps<Row> {
  lanes?: readonly DrawnLane[]
  /** Those whose lanes are counted. */
  records?: LaneRecords<Row>
  /** The chosen lane. */
  value?: string
  onChange?(value: string): void
  organization?: ScopeDropdownRecord
  dimension?: ScopeDropdownRecord
  grouping?: ReactNode
  /** Stands in the place of the lanes. */
  scopeControl?: ReactNode
  actions?: ReactNode
  /** "adaptive" shows the lanes side by side where there is room. */
  presentation?: 'dropdown' | 'adaptive'
}

const NO_LANES: readonly DrawnLane[] = []
const CONFLICT = 'Scope counts are unavailable because a record appears in more than one scope.'

const laneLabel = ({ label, value }: ScopeLane) => label ?? humanizeLabel(value)
const iconOf = ({ icon, value }: DrawnLane) => icon ?? (value === ALL_LANE ? <Rows3Glyph /> : <LayersGlyph />)

/**
 * Expects lanes that are already counted. An undefined count gives the bare label, whereas 0 is
 * shown as a count.
 */
function Lanes({
  lanes,
  value,
  onChange,
  presentation,
}: Pick<ScopeBarProps<unknown>, 'value' | 'onChange' | 'presentation'> & { lanes: readonly DrawnLane[] }) {
  if (presentation === 'adaptive') {
    return (
      <Tabs
        variant="capsule"
        overflow="menu"
        aria-label="Record scope"
        className="min-w-0 flex-1"
        value={value ?? ''}
        onValueChange={onChange}
        data={lanes.map((lane) => ({
          value: lane.value,
          icon: iconOf(lane),
          disabled: lane.disabled,
          ...(lane.count === undefined
            ? { label: laneLabel(lane) }
            : {
                // The tab puts the count right behind the label.
                label: `${laneLabel(lane)} `,
                count: formatCount(lane.count),
                ariaLabel: `${laneLabel(lane)}, ${formatCount(lane.count)} records`,
              }),
        }))}
      />
    )
  }
  // An option has a single text, so the count joins the label. Disabled lanes are passed on, but
  // ScopeDropdown drops them, while the tabs receive them marked as disabled.
  const options = lanes.map((lane) => ({
    value: lane.value,
    label: lane.count === undefined ? laneLabel(lane) : `${laneLabel(lane)} ${formatCount(lane.count)}`,
    disabled: lane.disabled,
  }))
  return (
    <ScopeDropdown record={{ label: 'Record scope', options, value: value ?? '', onChange }} icon={<LayersGlyph />} />
  )
}

/** Above a table: which of the records it is about. */
export function ScopeBar<Row>(props: ScopeBarProps<Row>) {
  const { lanes: given = NO_LANES, records, value = '', onChange, organization, dimension, scopeControl } = props
  // lanesOf is taken off its object and called alone, so it can't rely on "this".
  const { rows, lanesOf } = records ?? {}
  // Without records this is undefined, and the lanes keep the counts of the host. The memo holds
  // only while both references stay the same: a lanesOf written inline has all rows counted again
  // at each render.
  const counted = useMemo(() => lanesOf && countLanes({ rows, lanesOf }), [rows, lanesOf])
  // Once records are given, their result replaces the host's counts, even by undefined while the
  // rows are loading.
  const lanes = countedLanes(given, counted)
  return (
    <ControlRow data-orvek-table-scope-bar="" data-orvek-controls="" className="min-w-0 flex-wrap">
      {scopeControl ??
        (lanes.length > 0 && <Lanes {...{ lanes, value, onChange }} presentation={props.presentation} />)}
      {organization && <ScopeDropdown record={organization} icon={<Building2Glyph />} />}
      {dimension && <ScopeDropdown record={dimension} />}
      <div className="ms-auto flex min-w-0 flex-wrap items-center gap-2 empty:hidden">
        {props.grouping}
        {props.actions}
      </div>
      {counted?.state === 'conflict' && (
        <ErrorBox
          message={CONFLICT}
          operation="Count visible scopes"
          className="w-full text-footnote text-warning-ink"
        />
      )}
    </ControlRow>
  )
}
