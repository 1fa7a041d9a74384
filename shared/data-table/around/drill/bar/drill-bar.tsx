/*
 * Puts the trail of a drill beside its controls when no table is there to hold them. Both halves
 * work on the same drill, so a change made in one reaches the other through its question. The
 * trail receives a picked set of fields, the controls the whole drill.
 */
import type { DrillAnswers, DrillState } from '@quendal/data-table/rules/drill/drill-state'
import { DrillControls } from './drill-controls'
import { OrvekDrillTrail } from './drill-trail'

interface DrillBarProps<Row> {
  drill: DrillState<Row>
  /**
   * Takes the place of the drill's own answers when given.
   */
  answers?: DrillAnswers
  /** Where the drill names none. */
  rowNoun?: string
  controls?: boolean
}

/** The trail of a drill and its controls, for an answer that stands outside a table. */
export function DrillBar<Row>({
  drill,
  answers = drill.answers,
  rowNoun = 'record',
  controls = true,
}: DrillBarProps<Row>) {
  return (
    <div data-orvek-drill-bar="" className="flex min-w-0 flex-wrap items-center justify-between gap-x-4 gap-y-2">
      <OrvekDrillTrail {...trailPropsOf(drill)} answers={answers} rowNoun={drill.rowNoun ?? rowNoun} />
      {controls && (
        <div data-orvek-drill-bar-controls="" className="ms-auto flex min-w-0 flex-wrap items-center gap-1.5">
          <DrillControls drill={drill} />
        </div>
      )}
    </div>
  )
}

/**
 * Leaves out `answers` and `rowNoun`, which the caller passes itself.
 */
export function trailPropsOf<Row>(drill: DrillState<Row>) {
  const { dimensions, measures, question, onQuestionChange, rootLabel, emptyLabel } = drill
  const { focusAttributes, cross, base, records, recordsNoun } = drill
  return {
    ...{ dimensions, measures, question, onQuestionChange, rootLabel, emptyLabel },
    ...{ focusAttributes, cross, base, records, recordsNoun },
  }
}
