/*
 * Lays out the pickers that change a drill's question: window, measures and groups. They share the
 * same question and callback, so a choice in one is the starting point for the next. The window
 * picker needs a window dimension, and the measures menu needs groups or records to show.
 */
import { findDimension } from '@quendal/data-table/rules/drill/dimensions'
import type { DrillState } from '@quendal/data-table/rules/drill/drill-state'
import { GroupMenu } from './group-menu'
import { MeasuresMenu } from './measures-menu'
import { WindowPicker } from './window-picker'

/** What a person asks with: the time, the measures and the groups. */
export function DrillControls<Row>({ drill }: { drill: DrillState<Row> }) {
  const { dimensions, measures, question, onQuestionChange, windowDimension, windowLabel, records } = drill
  const asked = { question, onQuestionChange: (next: typeof question) => onQuestionChange(next) }
  return (
    <>
      {windowDimension !== undefined && (
        <WindowPicker
          {...asked}
          dimensionLabel={windowLabel ?? findDimension(dimensions, windowDimension)?.label ?? windowDimension}
        />
      )}
      {(question.by.length > 0 || records) && <MeasuresMenu {...asked} measures={measures} />}
      <GroupMenu {...asked} dimensions={dimensions} />
    </>
  )
}
