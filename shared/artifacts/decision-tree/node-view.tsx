/*
 * Draws a decision tree by recursion, either whole with branches that fold, or as the current node
 * with its next nodes beneath it. A node's yes, no and options become one list of branches, and
 * each branch is drawn as a node again while its parent is open. The same drawing object goes
 * unchanged down through the levels: position, completion and folding belong to the caller, and
 * presses go back to it through the two callbacks. Buttons for answers appear only in the box of
 * the current node.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { TreeDisclosureButton } from '@quendal/design-system/disclosure'
import { CheckGlyph, CircleQuestionMarkGlyph, ClockGlyph, InfoGlyph, TargetGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isSecondHalf } from '@quendal/kit/presses/double-press'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import type { MouseEvent, ReactNode } from 'react'
import type { Choice, DecisionNode } from './decision-tree-data'

/** What the nodes of a drawn tree share. */
export interface TreeDrawing {
  readonly currentId: string
  readonly completed: ReadonlySet<string>
  readonly isFullTree: boolean
  /**
   * Read only in the full tree. Elsewhere the current node alone is open, whatever this set holds.
   */
  readonly expanded: ReadonlySet<string>
  /** The first two levels of the full tree have their branches side by side. */
  readonly isWide: boolean
  /**
   * Gets 'yes', 'no' or the choice of an option, which is the same value that marks the branch
   * behind it.
   */
  onAnswer(choice: Choice): void
  onToggle(id: string): void
}

const ICONS = { question: CircleQuestionMarkGlyph, action: TargetGlyph, info: InfoGlyph }

/**
 * Puts the branches in a fixed order: yes, no, then the options as written. An absent answer
 * leaves no gap, so a node with only `no` and two options gives three branches. The choice becomes
 * the React key, so it must differ among siblings.
 */
const branchesOf = ({ yes, no, options = [] }: DecisionNode) => [
  ...(yes ? [{ choice: 'yes', label: 'Yes', ink: 'text-success-ink uppercase', child: yes }] : []),
  ...(no ? [{ choice: 'no', label: 'No', ink: 'text-destructive-ink uppercase', child: no }] : []),
  ...options.map(({ choice, label, node }) => ({ choice, label, ink: '', child: node })),
]
/**
 * Depths 0 and 1 get two columns each, which makes up to four beside each other; from depth 2 on,
 * branches are stacked.
 */
const SIDE_BY_SIDE_LEVELS = 2

/**
 * The order of the checks decides: the current node keeps its tint even when it is completed, and
 * outside the full tree all others look alike. Only actions reach the last line, so a completed
 * question doesn't turn green here, though its box still gets the check mark.
 */
function tintOf({ id, type }: DecisionNode, { currentId, completed, isFullTree }: TreeDrawing): string {
  if (id === currentId) return 'border-primary/40 bg-primary/8'
  if (!isFullTree || type === 'info') return 'border-transparent bg-muted'
  if (type === 'question') return 'border-transparent bg-primary/4'
  return completed.has(id) ? 'border-transparent bg-success/10' : 'border-transparent bg-muted'
}

interface NodeViewProps {
  node: DecisionNode
  depth?: number
  drawing: TreeDrawing
}

/**
 * Depth starts at 0 for the node that the caller passes and grows by one with each level; it
 * affects only the columns.
 */
export function NodeView({ node, depth = 0, drawing }: NodeViewProps) {
  const { currentId, isFullTree, expanded, isWide } = drawing
  const branches = branchesOf(node)
  // Outside the full tree the children of the current node are drawn but stay closed, as their ids
  // differ from the current one. So exactly one level ahead can be seen.
  const isOpen = isFullTree ? expanded.has(node.id) : node.id === currentId
  const isSideBySide = isFullTree && isWide && depth < SIDE_BY_SIDE_LEVELS
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <NodeBox {...{ node, drawing, isOpen }} canFold={isFullTree && branches.length > 0} />
      {isOpen && branches.length > 0 && (
        <div
          data-decision-branches={isSideBySide ? 'side-by-side' : 'stacked'}
          className={cn('grid min-w-0 gap-2 ps-3 sm:ps-5', isSideBySide && 'grid-cols-2')}
        >
          {branches.map(({ choice, label, ink, child }) => (
            <div key={choice} className="flex min-w-0 flex-col gap-1">
              {isFullTree && <span className={cn('font-semibold text-footnote', ink)}>{label}</span>}
              <NodeView node={child} depth={depth + 1} drawing={drawing} />
            </div>
          ))}
        </div>
      )}
    </div>
  )
}

interface NodeBoxProps {
  node: DecisionNode
  drawing: TreeDrawing
  isOpen: boolean
  canFold: boolean
}

function NodeBox({ node, drawing, isOpen, canFold }: NodeBoxProps) {
  // A current node without a question, such as an action at the end of a way, gets neither the
  // large type nor the buttons.
  const isAsked = node.id === drawing.currentId && node.question !== undefined
  const Icon = ICONS[node.type]
  // The question wins over the action. With neither, the box falls back to the words "Decision
  // Point".
  const said = node.question ?? node.action
  return (
    <div className={cn('flex min-w-0 gap-3 rounded-lg border p-3', tintOf(node, drawing))}>
      <span className="relative mt-0.5 h-fit shrink-0 text-muted-foreground">
        <Icon className={isAsked ? 'size-6' : 'size-4'} />
        {drawing.completed.has(node.id) && (
          <CheckGlyph
            role="img"
            aria-hidden={false}
            aria-label="Completed"
            className="absolute -end-1 -bottom-1 size-3 rounded-full bg-success text-success-foreground"
          />
        )}
      </span>
      <div className="flex min-w-0 flex-1 flex-col gap-2">
        <div className="flex min-w-0 items-start gap-2">
          <div
            aria-live={isAsked ? 'polite' : undefined}
            className={cn('min-w-0 flex-1', isAsked ? 'font-semibold text-title-3' : 'text-callout')}
          >
            {said === undefined ? 'Decision Point' : <RichContentInline source={said} />}
          </div>
          {canFold && <TreeDisclosureButton expanded={isOpen} onClick={() => drawing.onToggle(node.id)} />}
        </div>
        {node.description && (
          <div className="text-footnote text-muted-foreground">
            <RichContentInline source={node.description} />
          </div>
        )}
        <NodeFacts node={node} />
        {isAsked && <Answers node={node} onAnswer={drawing.onAnswer} />}
      </div>
    </div>
  )
}

function Answers({ node, onAnswer }: { node: DecisionNode; onAnswer(choice: Choice): void }) {
  // Takes the choice first and gives back the handler of the press, so that each button is bound
  // to its own answer.
  const answer = (choice: Choice) => (event: MouseEvent) => {
    // The second press of a double one would answer the next question, which nobody has read yet.
    if (!isSecondHalf(event)) onAnswer(choice)
  }
  const { yes, no, options = [] } = node
  // Without this, a question that leads nowhere would leave an empty row. If just one of yes and
  // no exists, both buttons are drawn and the other is disabled.
  if (!yes && !no && options.length === 0) return null
  return (
    <div className="flex flex-wrap gap-2">
      {(yes || no) && (
        <>
          <Button variant="success" icon={<CheckGlyph />} title="Yes" disabled={!yes} onClick={answer('yes')}>
            Yes
          </Button>
          <Button variant="danger" icon={<XGlyph />} title="No" disabled={!no} onClick={answer('no')}>
            No
          </Button>
        </>
      )}
      {options.map(({ choice, label }) => (
        <Button key={choice} variant="outline" onClick={answer(choice)}>
          <RichContentInline source={label} links="text" />
        </Button>
      ))}
    </div>
  )
}

const PRIORITY_TONES = {
  high: 'bg-destructive/12 text-destructive-ink',
  medium: 'bg-warning/16 text-warning-ink',
  low: 'bg-success/12 text-success-ink',
}

const Pill = ({ className, children }: { className: string; children: ReactNode }) => (
  <span className={cn('rounded-full px-2 py-0.5', className)}>{children}</span>
)

function NodeFacts({ node: { priority, category, estimatedTime } }: { node: DecisionNode }) {
  if (!priority && !category && !estimatedTime) return null
  return (
    <div className="flex flex-wrap items-center gap-2 text-footnote">
      {priority && <Pill className={PRIORITY_TONES[priority]}>{priority}</Pill>}
      {category && <Pill className="bg-fill-secondary">{category}</Pill>}
      {estimatedTime && (
        <span className="flex items-center gap-1 text-muted-foreground">
          <ClockGlyph className="size-3.5" />
          {estimatedTime}
        </span>
      )}
    </div>
  )
}
