import { cn } from '@quendal/design-system/cn'
import { memo } from 'react'
import type { JsonViewContext } from '../viewer/context'
import type { JsonView } from '../viewer/views'
import { JsonPaneSwitch } from './pane-switch'
import { ViewFailureBoundary } from './view-failure-boundary'

interface JsonViewPanesProps {
  view: JsonView
  /** The views that were picked so far. */
  seen: readonly JsonView[]
  context: JsonViewContext
}

/** Keeps a pane for each view that was picked, so that what was typed, opened and scrolled there is still so. */
export const JsonViewPanes = ({ view, seen, context }: JsonViewPanesProps) =>
  seen
    .filter((other) => other !== 'code')
    .map((other) => <KeptPane key={other} view={other} isShown={other === view} ctx={context} />)

interface KeptPaneProps {
  view: JsonView
  isShown: boolean
  ctx: JsonViewContext
}

/** Hidden by style alone, since a pane that React hides would lose its editor's history. It gets nothing new then. */
const KeptPane = memo(
  ({ view, isShown, ctx }: KeptPaneProps) => (
    <div hidden={!isShown} className={cn(ctx.fill && 'flex min-h-0 flex-1 flex-col')}>
      <ViewFailureBoundary>
        <JsonPaneSwitch view={view} ctx={ctx} />
      </ViewFailureBoundary>
    </div>
  ),
  (before, now) => !before.isShown && !now.isShown,
)
