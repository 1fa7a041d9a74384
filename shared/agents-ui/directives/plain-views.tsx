import type { DecodedDirective } from '@quendal/content-ir/directives'
import { parseDirectiveKind } from '@quendal/content-ir/directives'
import { Card } from '@quendal/design-system/card'
import { DisclosureHeader } from '@quendal/design-system/disclosure'
import { useHostJson } from '@quendal/design-system/host-json'
import { glyphForOperation } from '@quendal/icons/directives'
import { BoxesGlyph } from '@quendal/icons/glyphs'
import { useId, useState } from 'react'
import { cardWordsOf, countOfItems, useCardWords } from './card-words'
import { useDirectives } from './host'
import { ScrolledText } from './scrolled-text'

const RAW_HEIGHT_PX = 320

export function RawDirectiveText({ text }: { text: string }) {
  const JsonViewer = useHostJson()
  if (JsonViewer) return <JsonViewer text={text} readOnly maxHeight={RAW_HEIGHT_PX} />
  return <ScrolledText text={text} height="max-h-80" />
}

/** A directive that changes nothing, in one line. */
export function DirectivePill({ directive }: { directive: DecodedDirective }) {
  const { title, family } = useCardWords(directive)
  const parts = [title, family, countOfItems(directive.items.length)].filter(Boolean)
  return (
    <span className="inline-flex max-w-full items-center gap-1.5 rounded-full bg-muted px-2.5 py-1 text-callout">
      <BoxesGlyph className="size-3.5 shrink-0 text-muted-foreground" />
      <span className="wrap-anywhere min-w-0">{parts.join(' · ')}</span>
    </span>
  )
}

const WRITTEN_SLUG = /^\s*\{\s*"__kind"\s*:\s*"([^"]+)"/

/** A directive of which only the beginning has arrived. */
export function IncompleteDirectiveCard({ text, streaming }: { text: string; streaming: boolean }) {
  const host = useDirectives()
  const slug = WRITTEN_SLUG.exec(text)?.[1]
  const parsed = slug ? parseDirectiveKind(slug) : null
  const words = parsed && cardWordsOf(host, parsed.directiveClass, parsed.noun)
  const Glyph = parsed ? glyphForOperation(parsed.directiveClass, parsed.noun) : BoxesGlyph
  const [isOpen, setOpen] = useState(false)
  const textId = useId()
  return (
    <Card
      size="sm"
      padding="sm"
      className="flex w-full flex-col gap-1.5 text-callout"
      data-directive={slug}
      data-directive-state={streaming ? 'streaming' : 'incomplete'}
    >
      <div className="flex min-w-0 flex-wrap items-center gap-x-2 gap-y-1">
        <Glyph className="size-4 shrink-0 text-muted-foreground" />
        <span className="wrap-anywhere min-w-0 text-headline">{words ? words.title : 'Structured action'}</span>
        {words?.family && <span className="text-muted-foreground">{words.family}</span>}
        <span role="status" className="flex min-w-0 items-center gap-1.5 text-muted-foreground">
          {streaming && (
            <span aria-hidden className="size-1.5 animate-pulse rounded-full bg-primary motion-reduce:animate-none" />
          )}
          {streaming ? 'Writing…' : 'Cut off before it finished — nothing can be applied.'}
        </span>
      </div>
      {!streaming && (
        <>
          <DisclosureHeader
            size="sm"
            open={isOpen}
            aria-controls={isOpen ? textId : undefined}
            title="Show what arrived"
            onClick={() => setOpen(!isOpen)}
          />
          {isOpen && <ScrolledText id={textId} text={text} height="max-h-64" />}
        </>
      )}
    </Card>
  )
}
