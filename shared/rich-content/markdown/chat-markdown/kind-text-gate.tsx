/*
 * Keeps the value of a kind from being shown as raw text by a view of prose. Ordinary text, and
 * text whose source is wanted, goes on to the view's own body. Anything else is reported once and
 * drawn by the host's Markdown stream, or by a plainer view when the host turns out to have none.
 * Since that stream may use the same view again, the texts handed to it travel down in a context,
 * and gates further in let them pass.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { parseJson } from '@quendal/kit/parse-json'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { MarkdownStream } from '@quendal/rich-content/blocks/app-bindings/markdown'
import { KindStandIn } from '@quendal/rich-content/blocks/kind-stand-in'
import { renderKindFloor } from '@quendal/rich-content/blocks/kind-views/kind-floor'
import { ExplicitKindSource, useExplicitKindSource, useUnifiedBlocks } from '@quendal/rich-content/contexts'
import type { ImagePolicy } from '@quendal/rich-content/contexts/image-policy'
import { captureRichContentError } from '@quendal/rich-content/diagnostics'
import { isKindJsonText } from '@quendal/rich-content/kind-json/kind-signals'
import { readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import { useHostLoaderSettled } from '@quendal/rich-content/loader'
import * as React from 'react'
import { type ReactNode, use, useEffect, useMemo, useRef } from 'react'
import { domCallerChain, PROBE_ATTRIBUTE } from './dom-caller-chain'
import { HandledKindTextsContext, isKindDataForText } from './handled-texts'

const LONGEST_EXCERPT = 300

interface KindTextGateProps {
  /** The surface's name, for reports. */
  component: string
  content: string
  isStreamActive?: boolean
  imagePolicy?: ImagePolicy | 'inherit'
  /** What looks like a kind shows as it is written. */
  showSource?: boolean
  showCopyButton?: boolean
  /** The surface's own body. */
  children?: ReactNode
}

interface HandedText {
  readonly excerpt: string
  readonly length: number
  readonly streaming: boolean
  readonly callerChain?: readonly string[]
}

/**
 * Holds keys such as "BasicMarkdownContent:trip_plan". It lies outside the components, so mounting
 * one again brings no second report.
 */
const reported = () => globalSlot('quendal.rich-content.kinds-handed-to-text', () => new Set<string>())

/** Tells those who run the platform of a caller to mend, once for each surface and kind. */
function reportKindHandedToText(surface: string, kind: string | null, raw: HandedText, ownerStack?: string | null) {
  // Where no kind could be read the key ends at the colon, so such texts share one report for each
  // surface.
  const key = `${surface}:${kind ?? ''}`
  if (reported().has(key)) return
  reported().add(key)
  const { callerChain } = raw
  captureRichContentError({
    source: 'content-ir',
    ...(kind && { relation: kind }),
    message: `${surface} was handed kind data${kind ? ` ("${kind}")` : ''} — rendered it as its kind instead of raw.`,
    hint: 'The caller should render this value through AnswerValueView (or text through MarkdownStream). The call site is in the stack.',
    callSite: ownerStack ?? (callerChain && `mounted in: ${callerChain.join(' < ')}`),
    stack: ownerStack ?? undefined,
    recoverable: true,
    raw,
  })
}

/** In development React knows which component drew this one. */
const ownerStackNow = () => (React as { captureOwnerStack?: () => string | null }).captureOwnerStack?.()

/** Around a view of prose: when it is handed the value of a kind, that is drawn as its kind, and not as its source. */
export function KindTextGate(props: KindTextGateProps) {
  const { content, showSource = false, children } = props
  const handled = use(HandledKindTextsContext)
  const isSource = useExplicitKindSource() || showSource
  // A text counts as handled even if it is only a part of one that was handed on, so a stream may
  // split what it got.
  const isKindData = useMemo(() => !isSource && isKindDataForText(content, handled), [isSource, content, handled])
  if (isKindData) return <KindData {...props} />
  // The wish for the source is passed down, so that views inside which ask the context follow it
  // too. If it came from the context, it is there already.
  return showSource ? <ExplicitKindSource>{children}</ExplicitKindSource> : children
}

function KindData(props: KindTextGateProps) {
  const { component, content, isStreamActive = false } = props
  const kind = readKindFromText(content)
  const probe = useRef<HTMLDivElement>(null)
  const ownerStack = ownerStackNow()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a growing text is no further incident.
  useEffect(() => {
    // The way through the page is read only where React gives no owner stack. It needs the probe,
    // and without one the chain stays empty and is left out.
    const callerChain = !ownerStack && probe.current ? domCallerChain(probe.current) : []
    // This is the text as it stood when the effect ran. The length counts all of it, also when the
    // excerpt stops at 300 characters.
    const raw = {
      excerpt: content.slice(0, LONGEST_EXCERPT),
      length: content.length,
      streaming: isStreamActive,
      ...(callerChain.length > 0 && { callerChain }),
    }
    reportKindHandedToText(component, kind, raw, ownerStack)
  }, [component, kind])

  const drawn = <DrawnAsKind {...props} />
  if (!useUnifiedBlocks()) return drawn
  // The probe needs a place in the page to be read from, but "contents" gives it no box, so the
  // layout stays as it was.
  return (
    <div ref={probe} {...{ [PROBE_ATTRIBUTE]: '' }} className="contents">
      {drawn}
    </div>
  )
}

function DrawnAsKind({ content, isStreamActive, imagePolicy, showCopyButton, children }: KindTextGateProps) {
  const hasStream = useHasAppBinding('MarkdownStream')
  const isSettled = useHostLoaderSettled()
  const handled = use(HandledKindTextsContext)
  const text = content.trim()
  const isJson = isKindJsonText(text)
  // A bare value gets a json fence, so that the stream takes it for a block. Prose with values in
  // it goes on as it is.
  const toDraw = isJson ? `\`\`\`json\n${text}\n\`\`\`` : content
  // Both forms are remembered, the bare and the fenced one, trimmed as the gate trims what it
  // compares. Without them the stream's own view would hand the text back to the stream without
  // end.
  const handledInside = useMemo(() => [...handled, text, toDraw.trim()], [handled, text, toDraw])

  // A missing stream is taken as final only once the host's loader has settled, as it may still be
  // registered until then.
  if (isSettled && !hasStream) {
    // Prose with values in it can't be drawn as one value, so it falls back to the view's own
    // body, or to plain characters if there is none.
    if (!isJson) return children ?? <span className="whitespace-pre-wrap">{content}</span>
    const value = parseJson(text)
    const kind = readKindFromText(text) ?? 'record'
    return renderKindFloor(value, value === undefined ? kind : null) ?? <KindStandIn kind={kind} value={value} />
  }
  return (
    <HandledKindTextsContext value={handledInside}>
      <MarkdownStream
        content={toDraw}
        isStreamActive={isStreamActive}
        imagePolicy={imagePolicy ?? 'inherit'}
        hideCopyButton={!showCopyButton}
      />
    </HandledKindTextsContext>
  )
}
