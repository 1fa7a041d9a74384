/*
 * Puts a header with import and table buttons above the transcript viewer and joins both to the
 * application. The segments come from useSegments, which lays the person's changes over the parsed
 * transcript; the same array then feeds the viewer, the import dialog and the table. The text for
 * the surrounding application is derived from it as well, so what is handed out matches what is
 * shown.
 */
import { Button } from '@quendal/design-system/control-button'
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { DatabaseGlyph, UploadGlyph } from '@quendal/icons/glyphs'
import { ImportTranscriptDialog, useCanImportTranscript } from '@quendal/rich-content/blocks/app-bindings/imports'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { useMarkedText } from '@quendal/rich-content/blocks/claims/marked-text'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import { useOpenSaveToTable } from '@quendal/rich-content/blocks/table-hooks'
import { useState } from 'react'
import type { ParsedTranscript } from './transcript-segment'
import { transcriptRowsForTable, writtenTranscript } from './transcript-value'
import { TranscriptViewer } from './transcript-viewer'
import { useSegments } from './use-segments'

/** A transcript with its header, from which it goes into the application around. */
export function TranscriptFrame({ transcript, source }: { transcript: ParsedTranscript; source: string }) {
  const { ready, segments, change } = useSegments(transcript)
  // Compares identity, not content: another array counts as changed, even if its segments are
  // equal.
  const isChanged = segments !== transcript.segments
  // Unchanged, the source goes out exactly as it came, since writing it anew could alter its
  // formatting. Changed, it is written in the form it had, JSON or Markdown.
  useMarkedText(source, isChanged ? writtenTranscript(source, { ...transcript, segments }) : source)
  const [isImporting, setImporting] = useState(false)
  const canImport = useCanImportTranscript()
  const openSaveToTable = useOpenSaveToTable()
  const { actions, selected } = useBlockActions()
  // Stands after the hooks, because React needs the same hooks in the same order on each render.
  if (!ready) return <OrvekMiniLoader />

  // An empty title counts as missing, too, which ?? would let through.
  const title = transcript.title || 'Transcript'
  return (
    <div data-block-frame="transcript" data-selected={selected ? '' : undefined} className="flex w-full flex-col gap-3">
      <BlockHeaderRow
        title={title}
        titleAs="h1"
        hostActions={actions}
        fullScreen={<KindFullScreenButton />}
        actions={
          <>
            {canImport && (
              <Button
                variant="quiet"
                icon={<UploadGlyph />}
                onClick={(event) => {
                  // Keeps the click from also reaching handlers of the elements around the header.
                  event.stopPropagation()
                  setImporting(true)
                }}
              >
                Import
              </Button>
            )}
            {openSaveToTable && segments.length > 0 && (
              <Button
                variant="quiet"
                icon={<DatabaseGlyph />}
                onClick={(event) => {
                  event.stopPropagation()
                  // The rows are made at the click, from the segments with their changes.
                  openSaveToTable({ value: transcriptRowsForTable(segments), title })
                }}
              >
                Save to table
              </Button>
            )}
          </>
        }
      />
      <TranscriptViewer {...{ transcript, segments, change }} />
      {canImport && isImporting && (
        <ImportTranscriptDialog isOpen onClose={() => setImporting(false)} segments={segments} />
      )}
    </div>
  )
}
