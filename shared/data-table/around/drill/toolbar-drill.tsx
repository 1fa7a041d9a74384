import { useTable } from '@quendal/data-table/model/table-model'
import { isCustomWindow } from '@quendal/data-table/rules/drill/windows'
import { stableJson } from '@quendal/kit/stable-json'
import { useRef } from 'react'
import { trailPropsOf } from './bar/drill-bar'
import { DrillControls } from './bar/drill-controls'
import { OrvekDrillTrail } from './bar/drill-trail'
import { useDrillKeyboard } from './use-drill-keyboard'
import { useTableDrill } from './use-table-drill'

/** In the toolbar, once somebody went into a group, chose a window, or where facts always hold. */
export function ToolbarDrillTrail() {
  const { settings } = useTable()
  const drill = useTableDrill()
  const mark = useRef<HTMLSpanElement>(null)
  useDrillKeyboard(mark, stableJson(drill?.question))
  if (!drill) return null
  const { question, base = [], rowNoun = settings.grouping?.rowNoun } = drill
  const isShown = question.where.length > 0 || isCustomWindow(question.window) || base.length > 0
  return (
    <>
      <span ref={mark} hidden />
      {isShown && <OrvekDrillTrail {...trailPropsOf(drill)} answers={drill.answers} rowNoun={rowNoun} />}
    </>
  )
}

/** Among the toolbar's actions, in the place of the control that groups rows. */
export function ToolbarDrillControls() {
  const drill = useTableDrill()
  return drill && drill.controls !== false && <DrillControls drill={drill} />
}
