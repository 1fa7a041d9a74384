/*
 * Draws a decision tree that a person walks through one answer at a time, with a toolbar, figures,
 * the path so far, the current node and its action. The walk isn't held in the component: it is
 * worked out from the kept state on each render, and every step is written back there, which
 * brings the next node. Only the opened nodes and the switch for the full tree are local state.
 * Each step also notes that the keyboard was in use here, so that the focus can be put back once
 * the new node is drawn.
 */
import { ControlBadge } from '@quendal/design-system/badge'
import { Button, COLLAPSE_WHEN_NARROW, CONTROLS_CONTAINER_CLASS } from '@quendal/design-system/control-button'
import { IconButton } from '@quendal/design-system/icon-button'
import {
  ArrowLeftGlyph,
  CheckGlyph,
  CircleCheckGlyph,
  CircleQuestionMarkGlyph,
  GitBranchGlyph,
  HouseGlyph,
  NotebookPenGlyph,
  RotateCcwGlyph,
  TargetGlyph,
} from '@quendal/icons/glyphs'
import { decisionTreeToMarkdown } from '@quendal/rich-content/artifacts/block-notes'
import { BlockControlsSlot, useBlockEdit } from '@quendal/rich-content/artifacts/fields'
import { useBlockControlsFor } from '@quendal/rich-content/artifacts/fields/use-block-controls-for'
import { useBlockSaveTargets } from '@quendal/rich-content/blocks/app-bindings/contacts'
import { useKindFullScreen } from '@quendal/rich-content/blocks/full-screen/state'
import { isWideHorizontalPresentation, useCanvasPresentation } from '@quendal/rich-content/canvas'
import { CopySourceButton } from '@quendal/rich-content/copy/copy-source-button'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { type ReactNode, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { CanvasButton, useGuideCanvas } from '../guide/canvas'
import { GuideFrame, GuideHeading, GuideTitle } from '../guide/frame'
import { PdfButton } from '../guide/pdf'
import type { ArtifactPlace } from '../guide/place'
import { withTick } from '../guide/ticks'
import type { KeptState } from '../kept-state'
import { useSavePdf } from '../save-pdf'
import { DecisionPath } from './decision-path'
import { type DecisionNode, type DecisionTree, type DecisionTreeStats, decisionTreeStats } from './decision-tree-data'
import { NodeView, type TreeDrawing } from './node-view'
import {
  answerQuestion,
  type DecisionTreeViewState,
  type DecisionWalk,
  goBack,
  startOver,
  walkEntries,
  walkOf,
} from './walk'

/**
 * The keys pick the figures out of the counted stats, and the order here is the order on the
 * screen.
 */
const DECISION_TREE_STATS: readonly { key: keyof DecisionTreeStats; label: string; icon: ReactNode }[] = [
  { key: 'totalNodes', label: 'Nodes', icon: <GitBranchGlyph /> },
  { key: 'questionNodes', label: 'Questions', icon: <CircleQuestionMarkGlyph /> },
  { key: 'actionNodes', label: 'Actions', icon: <TargetGlyph /> },
  { key: 'completedPaths', label: 'Completed', icon: <CircleCheckGlyph /> },
]

/**
 * `decisionTree` is what gets drawn, while `source` is the written text behind it, used for
 * copying and for the block's controls. `kept` holds the walk and the completed nodes.
 */
interface DecisionTreeBlockProps {
  decisionTree: DecisionTree
  source: string
  place: ArtifactPlace
  kept: KeptState<DecisionTreeViewState>
}

export function DecisionTreeBlock({ decisionTree, source, place, kept }: DecisionTreeBlockProps) {
  const { title, description, root } = decisionTree
  // Worked out anew from the root, so a kept node that the tree no longer has leads back to the
  // start instead of to an error.
  const walk = walkOf(root, kept.state)
  const { currentNode, walkHistory } = walk
  // The kept list becomes a set, since membership is asked for while counting, while drawing nodes
  // and for the current action.
  const completedNodes = useMemo(() => new Set(kept.state.completedPaths), [kept.state])
  // Starts with the root open. These are node ids, which follow the path of answers, so they still
  // fit when the tree is read again with the same shape.
  const [expandedNodes, setExpanded] = useState<readonly string[]>([root.id])
  const [showFullTree, setShowFullTree] = useState(false)
  const { section, keepKeyboard } = useKeyboardInSection(currentNode.id)
  // Two windows may walk one tree: the later step counts, with all that led to it.
  const goTo = (next: DecisionWalk, more?: Partial<DecisionTreeViewState>) => {
    // Has to come before the change: the flag must be up by the time the layout effect runs for
    // the new node.
    keepKeyboard()
    // The entries of a walk name only the current node and the history, not the completed nodes.
    // Reset is the one step that passes an empty list for those through `more`.
    kept.change(() => ({ ...walkEntries(next), ...more }))
  }

  // Marks what goes into the PDF. The frame's action buttons stand outside this element and so
  // stay out of it.
  const body = useRef<HTMLDivElement>(null)
  // In full screen the frame hides its header, and the body draws the title itself.
  const isFullScreen = useKindFullScreen().active
  const controls = useBlockControlsFor('decision_tree', source, useBlockEdit())
  const canvas = useGuideCanvas(place, { blockType: 'decision-tree', title, data: decisionTree })
  // Without a place to save to, the button for notes isn't drawn.
  const saveTargets = useBlockSaveTargets()
  const pdf = useSavePdf({ view: 'DecisionTreeBlock', title, fallback: 'decision-tree', orientation: 'landscape' })
  // One object for the whole drawing, so that nodes at any depth share the same current id, marks
  // and handlers.
  const drawing: TreeDrawing = {
    currentId: currentNode.id,
    completed: completedNodes,
    isFullTree: showFullTree,
    expanded: new Set(expandedNodes),
    isWide: isWideHorizontalPresentation(useCanvasPresentation()),
    // Goes on from the walk of this render. An answer that leads nowhere gives back the same walk,
    // so the step count stays as it is.
    onAnswer: (choice) => goTo(answerQuestion(walk, choice)),
    // Opens a closed node and closes an open one. It works from the latest list, so quick presses
    // don't undo each other.
    onToggle: (id) => setExpanded((now) => withTick(now, id, !now.includes(id))),
  }
  // The step is the length of the history plus one: with no answers it is 1, after two answers it
  // is 3. Start and Reset both go to the root, but only Reset clears the completed nodes.
  return (
    <GuideFrame
      frame="decision_tree"
      {...{ title, controls }}
      saveError={kept.saveError}
      hidesHeader={isFullScreen}
      actions={
        <>
          {saveTargets && (
            <IconButton
              icon={NotebookPenGlyph}
              tooltip="Save to notes"
              onClick={() => saveTargets.saveToNotes(title, decisionTreeToMarkdown(decisionTree))}
            />
          )}
          <PdfButton saving={pdf.saving} onSave={() => pdf.savePdf(body.current)} />
          <CanvasButton canvas={canvas} />
          <CopySourceButton source={source} />
          <BlockControlsSlot controls={controls} title="Decision tree controls" />
        </>
      }
    >
      <div ref={body} className="flex min-w-0 flex-col gap-4">
        {isFullScreen && (
          <h2 className="flex items-center gap-2 text-title-2">
            <GitBranchGlyph className="size-6 shrink-0" />
            <GuideTitle {...{ title, controls }} />
          </h2>
        )}
        {description && (
          <div className="line-clamp-2 text-callout text-muted-foreground">
            <RichContentInline source={description} />
          </div>
        )}
        <WalkToolbar
          step={walkHistory.length + 1}
          showFullTree={showFullTree}
          onFullTree={() => setShowFullTree(!showFullTree)}
          onStart={() => goTo(startOver(root))}
          onBack={() => goTo(goBack(root, walk))}
          onReset={() => goTo(startOver(root), { completedPaths: [] })}
        />
        <TreeStats stats={decisionTreeStats(root, completedNodes)} />
        {walkHistory.length > 0 && <DecisionPath steps={walkHistory} />}
        <div ref={section} tabIndex={-1} className="flex min-w-0 flex-col gap-2 outline-none">
          <GuideHeading
            icon={<GitBranchGlyph />}
            end={
              currentNode.action && (
                <ControlBadge tone="success" icon={<CheckGlyph />} title="Decision Complete">
                  <span className="sr-only sm:not-sr-only">Decision Complete</span>
                </ControlBadge>
              )
            }
          >
            {showFullTree ? 'Full Decision Tree' : 'Current Decision Point'}
          </GuideHeading>
          <NodeView node={showFullTree ? root : currentNode} drawing={drawing} />
        </div>
        {currentNode.action && (
          <RecommendedAction
            node={currentNode}
            isCompleted={completedNodes.has(currentNode.id)}
            onComplete={() =>
              kept.change((now) => ({ completedPaths: withTick(now.completedPaths, currentNode.id, true) }))
            }
            onStartNew={() => goTo(startOver(root))}
          />
        )}
      </div>
    </GuideFrame>
  )
}

/** The button that was pressed may be gone at the next node. The keyboard then stands before what has come. */
function useKeyboardInSection(nodeId: string) {
  const section = useRef<HTMLDivElement>(null)
  // A ref and not state, because raising the flag must not cause a render of its own; only the
  // effect reads it.
  const holdsKeyboard = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows each step to another node.
  useLayoutEffect(() => {
    // When a focused button is removed from the page, the browser moves the focus to the body. If
    // the pressed button is still there, it keeps the focus and nothing has to be done.
    const isLost = document.activeElement === null || document.activeElement === document.body
    // Both conditions are needed. A step that arrives from another window raises no flag here, so
    // it can't pull the focus into this block. The section takes the focus from code only, by its
    // `tabIndex` of -1.
    if (holdsKeyboard.current && isLost) section.current?.focus({ preventScroll: true })
    // Lowered after each move to another node, so that one press accounts for one move of the
    // focus at most.
    holdsKeyboard.current = false
  }, [nodeId])
  return {
    section,
    // To be called before the state changes, not after.
    keepKeyboard() {
      holdsKeyboard.current = true
    },
  }
}

/**
 * `step` counts from 1, which stands for the root.
 */
interface WalkToolbarProps {
  step: number
  showFullTree: boolean
  onFullTree(): void
  onStart(): void
  onBack(): void
  onReset(): void
}

/**
 * Spread first in each button, so that a button's own props come after it and would win.
 */
const TOOL = { variant: 'quiet', ...COLLAPSE_WHEN_NARROW } as const

/**
 * Holds no state and only reports presses. Back is disabled at step 1, where there is no answer to
 * take back.
 */
function WalkToolbar({ step, showFullTree, onFullTree, onStart, onBack, onReset }: WalkToolbarProps) {
  const fullTreeName = showFullTree ? 'Hide full tree' : 'Show full tree'
  return (
    <div className={CONTROLS_CONTAINER_CLASS}>
      <div className="flex flex-wrap items-center gap-1">
        <Button {...TOOL} icon={<HouseGlyph />} title="Start Over" aria-label="Start over" onClick={onStart}>
          Start
        </Button>
        <Button
          {...TOOL}
          icon={<ArrowLeftGlyph />}
          title="Back"
          aria-label="Go back"
          disabled={step === 1}
          onClick={onBack}
        >
          Back
        </Button>
        <Button {...TOOL} icon={<RotateCcwGlyph />} title="Reset" aria-label="Reset decision tree" onClick={onReset}>
          Reset
        </Button>
        <Button
          {...TOOL}
          icon={<GitBranchGlyph />}
          pressed={showFullTree}
          title={fullTreeName}
          aria-label={fullTreeName}
          onClick={onFullTree}
        >
          Full
        </Button>
        <span title={`Step ${step}`} className="ms-auto text-footnote text-muted-foreground tabular-nums">
          <span className="sr-only sm:not-sr-only">Step </span>
          {step}
        </span>
      </div>
    </div>
  )
}

/**
 * Receives figures that are already counted for the whole tree, so they don't change with the
 * current node, only with the tree and the completed marks.
 */
const TreeStats = ({ stats }: { stats: DecisionTreeStats }) => (
  <dl data-decision-tree-stats="" className="flex flex-wrap gap-x-5 gap-y-1 text-footnote">
    {DECISION_TREE_STATS.map(({ key, label, icon }) => (
      <div key={key} className="flex items-center gap-1.5 [&_svg]:size-3.5 [&_svg]:text-muted-foreground">
        {icon}
        <dt className="text-muted-foreground">{label}</dt>
        <dd className="font-semibold tabular-nums">{stats[key]}</dd>
      </div>
    ))}
  </dl>
)

interface RecommendedActionProps {
  node: DecisionNode
  isCompleted: boolean
  onComplete(): void
  onStartNew(): void
}

/**
 * Shown whenever the current node has an action, also when it asks a question as well. Once
 * marked, the button is disabled, so a mark can't be taken back here; Reset in the toolbar clears
 * them all.
 */
function RecommendedAction({ node, isCompleted, onComplete, onStartNew }: RecommendedActionProps) {
  // The same words serve as tooltip and as label. On narrow screens the label is hidden from sight
  // but is still read out by screen readers.
  const name = isCompleted ? 'Completed' : 'Mark as Completed'
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <GuideHeading icon={<TargetGlyph />}>Recommended Action</GuideHeading>
      <div className="text-body">
        <RichContentInline source={node.action ?? ''} />
      </div>
      {node.description && (
        <div className="text-callout text-muted-foreground">
          <RichContentInline source={node.description} />
        </div>
      )}
      <div className="flex flex-wrap gap-2">
        <Button
          variant={isCompleted ? 'outline' : 'success'}
          icon={<CheckGlyph />}
          title={name}
          data-decision-completed={isCompleted ? '' : undefined}
          disabled={isCompleted}
          onClick={onComplete}
        >
          <span className="sr-only sm:not-sr-only">{name}</span>
        </Button>
        <Button variant="outline" icon={<RotateCcwGlyph />} title="Start New Decision" onClick={onStartNew}>
          <span className="sr-only sm:not-sr-only">Start New Decision</span>
        </Button>
      </div>
    </div>
  )
}
