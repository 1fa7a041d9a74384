import { DisclosureHeader } from '@quendal/design-system/disclosure'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { ExternalLinkGlyph, GlobeGlyph, LightbulbGlyph, NotebookPenGlyph } from '@quendal/icons/glyphs'
import { useBlockSaveTargets } from '@quendal/rich-content/blocks/app-bindings/contacts'
import { BlockOverflowMenu } from '@quendal/rich-content/blocks/menu/overflow-menu'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { useRef, useState } from 'react'
import { canvasRow, useGuideCanvas } from '../guide/canvas'
import { useFirstOfMany } from '../guide/first-of-many'
import { GuideFrame, GuideHeading } from '../guide/frame'
import { pdfRow } from '../guide/pdf'
import type { ArtifactPlace } from '../guide/place'
import { withTick } from '../guide/ticks'
import { useSavePdf } from '../save-pdf'
import { type ResearchReport, reportToMarkdown } from './research-data'

/** Thorough reports have hundreds. */
const SOURCES_AT_A_TIME = 1000

interface ResearchReportViewProps {
  report: ResearchReport
  /** The value as it was written, which the canvas opens. */
  value: unknown
  place: ArtifactPlace
}

export function ResearchReportView({ report, value, place }: ResearchReportViewProps) {
  const { title, summary, findings, sections, sources, details } = report
  /** Everything is open until somebody folds it: a report is there to be read. */
  const [folded, setFolded] = useState<readonly number[]>([])
  const [firstFindings, moreFindings] = useFirstOfMany(findings)
  const [firstSections, moreSections] = useFirstOfMany(sections)
  const [firstSources, moreSources] = useFirstOfMany(sources, SOURCES_AT_A_TIME)
  const printed = useRef<HTMLDivElement>(null)
  const canvas = useGuideCanvas(place, { blockType: 'research', title, data: value })
  const saveTargets = useBlockSaveTargets()
  const pdf = useSavePdf({ view: 'ResearchReportView', title, fallback: 'research-report' })
  return (
    <GuideFrame
      frame="research_report"
      title={title}
      actions={
        <BlockOverflowMenu
          title="Report actions"
          items={[
            {
              key: 'notes',
              label: 'Save to notes',
              icon: NotebookPenGlyph,
              hidden: !saveTargets,
              showToast: false,
              action: () => saveTargets?.saveToNotes(title, reportToMarkdown(report)),
            },
            canvasRow(canvas, ExternalLinkGlyph),
            pdfRow({ saving: pdf.saving, onSave: () => pdf.savePdf(printed.current) }),
          ]}
        />
      }
    >
      <div ref={printed} className="flex min-w-0 flex-col gap-4">
        {summary && <RichContent level="standard" source={summary} />}
        {findings.length > 0 && (
          <div className="flex flex-col gap-2">
            <GuideHeading icon={<LightbulbGlyph />}>Findings</GuideHeading>
            <ul className="flex list-disc flex-col gap-1 ps-5 text-body">
              {firstFindings.map((finding, place) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: two findings may say the same.
                <li key={place}>
                  <RichContentInline source={finding} />
                </li>
              ))}
            </ul>
            {moreFindings}
          </div>
        )}
        {firstSections.map((section, place) => {
          const isOpen = !folded.includes(place)
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: two sections may have one title.
            <section key={place} className="flex min-w-0 flex-col gap-2">
              {section.title && (
                <DisclosureHeader
                  chevron="end"
                  open={isOpen}
                  title={section.title}
                  onClick={() => setFolded((now) => withTick(now, place, isOpen))}
                />
              )}
              {isOpen && <RichContent level="standard" source={section.content} />}
            </section>
          )
        })}
        {moreSections}
        {sources.length > 0 && (
          <div className="flex flex-col gap-2">
            <GuideHeading icon={<GlobeGlyph />}>Sources</GuideHeading>
            <ol className="flex list-decimal flex-col gap-1 ps-5 text-callout">
              {firstSources.map((source, place) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: a source is known by its number.
                <li key={place} className="[overflow-wrap:anywhere]">
                  {source.url ? (
                    <OutboundLink href={source.url} className="focus-ring rounded-sm text-primary-ink hover:underline">
                      {source.title}
                    </OutboundLink>
                  ) : (
                    source.title
                  )}
                </li>
              ))}
            </ol>
            {moreSources}
          </div>
        )}
        {details && (
          <div className="flex flex-col gap-2">
            <GuideHeading>Additional details</GuideHeading>
            <RichContent level="standard" source={details} />
          </div>
        )}
      </div>
    </GuideFrame>
  )
}
