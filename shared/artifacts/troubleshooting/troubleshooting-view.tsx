import { Select } from '@quendal/design-system/control-select'
import { SearchField } from '@quendal/design-system/fields'
import { IconButton } from '@quendal/design-system/icon-button'
import {
  ArrowUpRightGlyph,
  CircleCheckGlyph,
  CircleQuestionMarkGlyph,
  PrinterGlyph,
  TargetGlyph,
  UploadGlyph,
  WrenchGlyph,
} from '@quendal/icons/glyphs'
import { countedNoun } from '@quendal/kit/format'
import { useKindFullScreen } from '@quendal/rich-content/blocks/full-screen/state'
import { CopySourceButton } from '@quendal/rich-content/copy/copy-source-button'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { useRef, useState } from 'react'
import { CanvasButton, useGuideCanvas } from '../guide/canvas'
import { useFirstOfMany } from '../guide/first-of-many'
import { GuideFrame, GuideTitle } from '../guide/frame'
import type { ArtifactPlace } from '../guide/place'
import { useTasksImport } from '../guide/tasks-import'
import { withTick } from '../guide/ticks'
import type { KeptState } from '../kept-state'
import { useSavePdf } from '../save-pdf'
import { IssueFace, type OnTick } from './issue'
import {
  firstTroubleshootingState,
  shownIssues,
  type TroubleshootingGuide,
  type TroubleshootingState,
  troubleshootingTotals,
} from './troubleshooting-data'

const SEVERITIES = [
  { value: 'all', label: 'All Severities' },
  { value: 'critical', label: 'Critical' },
  { value: 'high', label: 'High' },
  { value: 'medium', label: 'Medium' },
  { value: 'low', label: 'Low' },
]

interface TroubleshootingBlockProps {
  guide: TroubleshootingGuide
  source: string
  place: ArtifactPlace
  kept: KeptState<TroubleshootingState | undefined>
}

export function TroubleshootingBlock({ guide, source, place, kept }: TroubleshootingBlockProps) {
  const { title, description, issues, looseLines } = guide
  const state = kept.state ?? firstTroubleshootingState(guide)
  const onTick: OnTick = (list, id, isTicked) =>
    kept.change((now) => {
      // The first press stores all three lists, since one that is missing in a stored state counts as empty.
      const before = now ?? firstTroubleshootingState(guide)
      return { ...before, [list]: withTick(before[list], id, isTicked) }
    })
  const [searchText, setSearchText] = useState('')
  const [severity, setSeverity] = useState('all')
  const shown = shownIssues(guide, searchText, severity)
  const [first, more] = useFirstOfMany(shown)

  const printed = useRef<HTMLDivElement>(null)
  const isFullScreen = useKindFullScreen().active
  const canvas = useGuideCanvas(place, { blockType: 'troubleshooting', title, data: guide })
  const pdf = useSavePdf({ view: 'TroubleshootingBlock', title, fallback: 'troubleshooting' })
  const toTasks = useTasksImport({ source: { kind: 'troubleshooting', title, data: issues } })
  return (
    <GuideFrame
      frame="troubleshooting"
      title={title}
      saveError={kept.saveError}
      hidesHeader={isFullScreen}
      className="@container"
      actions={
        <>
          {toTasks.available && <IconButton icon={UploadGlyph} tooltip="Import into Tasks" onClick={toTasks.open} />}
          <CanvasButton canvas={canvas} label="Canvas" icon={ArrowUpRightGlyph} />
          <IconButton
            icon={PrinterGlyph}
            tooltip="Print"
            disabled={pdf.saving}
            onClick={() => pdf.savePdf(printed.current)}
          />
          <CopySourceButton source={source} />
        </>
      }
    >
      {isFullScreen && (
        <h2 className="flex items-center gap-2 text-title-2">
          <CircleQuestionMarkGlyph className="size-6 shrink-0" />
          <GuideTitle title={title} />
        </h2>
      )}
      {description && (
        <p className="text-callout text-muted-foreground">
          <RichContentInline source={description} />
        </p>
      )}
      <div className="flex flex-wrap items-center gap-2">
        <div className="min-w-[min(12rem,100%)] flex-1">
          <SearchField
            size="block"
            placeholder="Search issues or solutions..."
            value={searchText}
            onChange={(event) => setSearchText(event.target.value)}
          />
        </div>
        <Select aria-label="Severity" value={severity} options={SEVERITIES} onValueChange={setSeverity} />
        {issues.length > 0 && (
          <span role="status" className="text-footnote text-muted-foreground tabular-nums">
            {countedNoun(shown.length, 'issue')} found
          </span>
        )}
      </div>
      <div ref={printed} className="flex min-w-0 flex-col gap-3">
        {issues.length === 0 && looseLines.length > 0 && (
          <ul className="list-disc ps-5 text-callout">
            {looseLines.map((line, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: one line may come twice.
              <li key={index}>
                <RichContentInline source={line} />
              </li>
            ))}
          </ul>
        )}
        <ul className="flex min-w-0 flex-col gap-1">
          {first.map((issue) => (
            <IssueFace key={issue.id} {...{ issue, state, onTick }} />
          ))}
        </ul>
        {more}
      </div>
      {issues.length > 0 && <Totals {...troubleshootingTotals(guide, state.completedSteps)} />}
      {toTasks.dialog}
    </GuideFrame>
  )
}

const Totals = ({ issues, solutions, steps, stepsDone }: ReturnType<typeof troubleshootingTotals>) => (
  <p className="flex flex-wrap gap-x-5 gap-y-1 text-footnote text-muted-foreground tabular-nums [&_span]:flex [&_span]:items-center [&_span]:gap-1.5 [&_svg]:size-3.5">
    <span>
      <TargetGlyph />
      {countedNoun(issues, 'issue')}
    </span>
    <span>
      <WrenchGlyph />
      {countedNoun(solutions, 'solution')}
    </span>
    {steps > 0 && (
      <span>
        <CircleCheckGlyph />
        {`${stepsDone} of ${steps} steps done`}
      </span>
    )}
  </p>
)
