// The parts of a record's body that are no blocks.

import { Button } from '@quendal/design-system/control-button'
import { Tabs } from '@quendal/design-system/control-tabs'
import { ErrorNotice } from '@quendal/design-system/errors/error-notice'
import { RefreshCwGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { blockViews } from '../blocks/block-view'
import { usePeekPartRenderer } from '../blocks/renderers'
import { PeekMedia } from '../pieces/media'
import { PeekCallout } from '../pieces/section'
import type { PeekFailureFacts, PeekRecordCallout, PeekRecordMedia, PeekTab } from './record'

export function PeekFailure({ what, error, message, onRetry }: PeekFailureFacts) {
  // These values say only that something failed, so the notice gets a sentence made from `what`
  // and no error, unless `message` is given. Others, even 0 or false, are passed on as the error.
  const saysNothing = error == null || error === true || error === ''
  return (
    <ErrorNotice
      size="compact"
      title={`Couldn't load ${what}`}
      operation={`Load ${what}`}
      message={
        message ??
        (saysNothing ? `The read for ${what} failed, so nothing here is an answer — not "empty".` : undefined)
      }
      error={saysNothing ? undefined : error}
      actions={
        onRetry && (
          <Button size="sm" icon={<RefreshCwGlyph />} onClick={() => onRetry()}>
            Try again
          </Button>
        )
      }
    />
  )
}

export function RecordMedia({ file, ...media }: PeekRecordMedia) {
  // Called on every draw, with or without a file, because a hook must not be conditional.
  const render = usePeekPartRenderer()
  // The renderer gets the alt text as the file's name, and no `mimeType` key at all when the type
  // is missing or empty.
  const part = file && {
    part: 'media',
    token: 'file',
    id: file.id,
    name: media.alt,
    ...(file.mimeType && { mimeType: file.mimeType }),
  }
  // A `src` wins over the file: the renderer is asked only when there is a file and no `src`, and
  // without a renderer `drawn` is undefined.
  return <PeekMedia {...media} drawn={part && !media.src ? render?.(part) : undefined} />
}

/**
 * A line's hint is only its tooltip here, whereas `peekRecordData` copies the hint in place of the
 * text.
 */
export function RecordCallout({ title, text, glyph, lines }: PeekRecordCallout) {
  return (
    <PeekCallout icon={glyph} title={title}>
      {text && <p>{text}</p>}
      {lines?.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line may come twice, and none has a state.
        <p key={index} title={line.hint} className="orvek-peek-meta">
          {line.text}
        </p>
      ))}
    </PeekCallout>
  )
}

export function PeekTabs({ tabs, recordId }: { tabs: readonly PeekTab[]; recordId?: string }) {
  // The first tab is read at mount only; later records reach the same state, so the id may be one
  // that their tabs lack.
  const [selected, setSelected] = useState(tabs[0]?.id)
  // An unknown id falls back to the first tab, while one that the next record shares stays chosen.
  // With no tabs this is undefined and nothing is drawn.
  const shown = tabs.find(({ id }) => id === selected) ?? tabs[0]
  if (!shown) return null
  const data = tabs.map(({ id, label, count }) => ({ value: id, label, count }))
  // The panel's key joins record and tab, so a change of either mounts its blocks anew and no
  // state of theirs carries over.
  return (
    <div data-peek-tabs="" className="flex flex-col gap-[inherit]">
      <Tabs
        aria-label="Sections"
        variant="underline"
        overflow="scroll"
        value={shown.id}
        onValueChange={setSelected}
        data={data}
      />
      <div
        key={`${recordId} ${shown.id}`}
        role="tabpanel"
        aria-label={shown.label}
        className="flex flex-col gap-[inherit]"
      >
        {blockViews(shown.blocks)}
      </div>
    </div>
  )
}
