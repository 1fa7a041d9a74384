/*
 * Shows text or JSON in a framed block with an optional caption and language. JSON goes to the
 * host's viewer when there is one; the plain block serves otherwise, and also as the fallback of
 * the boundary around that viewer.
 */
import { HostBoundary } from '@quendal/design-system/host-boundary'
import { useHostJson } from '@quendal/design-system/host-json'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { textOf } from '@quendal/kit/unknown-value'
import { ScrollBox } from '../card/scroll-box'

/**
 * Equals the max-h-72 of the plain block at a 16 px root size; change both together.
 */
const MAX_HEIGHT_PX = 288

export interface PeekCodeBlockProps {
  text?: string
  json?: unknown
  language?: string
  caption?: string
  /** The kind of its content was given explicitly. */
  raw?: boolean
}

/**
 * Stringifying throws on circular data and gives undefined for a function; both end in textOf.
 */
const jsonText = (json: unknown) =>
  json === undefined ? '' : (nullIfThrown(() => JSON.stringify(json, null, 2)) ?? textOf(json))

export function PeekCodeBlock({ text, json, language, caption, raw }: PeekCodeBlockProps) {
  const Viewer = useHostJson()
  // Here text wins over JSON, though a host viewer is used whenever JSON is given.
  const plain = (
    <ScrollBox className="max-h-72 px-2.5 py-2">
      <pre className="whitespace-pre-wrap font-mono text-footnote/4.5">{text ?? jsonText(json)}</pre>
    </ScrollBox>
  )
  return (
    <figure
      data-orvek-peek-code=""
      data-kind-source={raw ? 'explicit' : undefined}
      className="overflow-hidden rounded-lg bg-fill-secondary"
    >
      {(language || caption) && (
        <figcaption className="orvek-peek-meta flex gap-2 border-foreground/8 border-b px-2.5 py-1.5">
          <span title={caption} className="flex-1 truncate font-mono">
            {caption}
          </span>
          <span>{language}</span>
        </figcaption>
      )}
      {Viewer && json !== undefined ? (
        <HostBoundary what="JSON viewer" fallback={plain}>
          <Viewer value={json} maxHeight={MAX_HEIGHT_PX} />
        </HostBoundary>
      ) : (
        plain
      )}
    </figure>
  )
}
