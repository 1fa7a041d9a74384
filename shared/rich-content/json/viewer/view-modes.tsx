import { ViewModeButtons } from './bars'
import type { JsonViewContext } from './context'
import { JSON_VIEW_GROUPS, JSON_VIEWS } from './views'

/** The views of the group that is shown, for the end of a bar's buttons. Nothing for a group of one view. */
export function JsonViewModes({ ctx }: { ctx: Pick<JsonViewContext, 'view' | 'available' | 'pick'> }) {
  const views = JSON_VIEW_GROUPS.find((group) => group.views.includes(ctx.view))?.views ?? []
  if (views.length < 2) return null
  const options = views.map((view) => ({ value: view, ...JSON_VIEWS[view], disabled: !ctx.available[view] }))
  return <ViewModeButtons options={options} value={ctx.view} onPick={ctx.pick} />
}
