import { EmptyState } from '@quendal/design-system/empty-state'
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { FileCodeGlyph } from '@quendal/icons/glyphs'
import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'
import { HtmlArtifactPreview, KindValueFrontDoor } from '@quendal/rich-content/blocks/app-bindings/values'
import { SandboxedHtml } from '@quendal/rich-content/html/sandboxed-html'
import { Suspense, useMemo } from 'react'
import { firstText } from '../artifacts/data'
import { useCanvasPresentation } from '../canvas/presentation'
import type { PageArtifactProps } from './artifact-props'

export interface HtmlArtifactProps extends PageArtifactProps {
  messageId?: string
  conversationId?: string
  isStreamActive?: boolean
  artifactId?: string
}

/** The value of a kind that was written where HTML was expected; null for anything else. */
export function kindValueOfHtmlBody(text: string): (Record<string, unknown> & { readonly __kind: string }) | null {
  const body = text.trim()
  if (!body.startsWith('{') || !body.includes('__kind')) return null
  const value = parseJson(body)
  return isRecord(value) && typeof value.__kind === 'string' ? { ...value, __kind: value.__kind } : null
}

/** A saved or streaming HTML page. */
export default function HtmlArtifact(props: HtmlArtifactProps) {
  const { mode, raw, data, metadata, isPublic = false, isStreamActive = false, messageId, conversationId } = props
  const body = firstText(data, fieldOf(data, 'html'), raw)
  const isInCanvas = mode === 'canvas'
  const fill = useCanvasPresentation() !== null && isInCanvas
  const kindValue = useMemo(() => kindValueOfHtmlBody(body), [body])

  if (body.trim() === '') {
    if (isStreamActive) return null
    return (
      <div data-empty-html="" className={fill ? 'grid h-full place-items-center' : undefined}>
        <EmptyState icon={<FileCodeGlyph />} title="This page is empty" line="It has no content to show yet." />
      </div>
    )
  }
  if (kindValue) {
    return (
      <div data-unregistered-kind={kindValue.__kind} className={fill ? 'h-full overflow-auto p-4' : undefined}>
        <KindValueFrontDoor value={kindValue} />
      </div>
    )
  }
  if (isStreamActive && /^\s*\{\s*"__kind"/.test(body)) return <OrvekMiniLoader />
  if (isPublic) {
    return (
      <SandboxedHtml html={body} title={firstText(metadata?.title) || undefined} height={isInCanvas ? '100%' : 400} />
    )
  }
  const artifactId = props.artifactId ?? (firstText(metadata?.canvasItemId) || undefined)
  return (
    <Suspense fallback={<OrvekMiniLoader />}>
      <HtmlArtifactPreview
        code={body}
        language="html"
        isComplete={!isStreamActive}
        {...{ messageId, conversationId, fill, artifactId }}
      />
    </Suspense>
  )
}
