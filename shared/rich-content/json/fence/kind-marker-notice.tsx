/*
 * Warns above a JSON block when its value names a kind but isn't drawn as one, and reports a
 * renderable kind that ended up there. The first marker decides the wording and the report. The
 * notice waits until the registry can give a settled answer, because a kind that is still loading
 * would otherwise be called unregistered. The answers and the places already reported are kept at
 * module level, so every notice on the page shares them.
 */
import type { FoundKind } from '@quendal/content-ir/envelope-problems'
import { isTableKindSlug } from '@quendal/content-ir/kind-slugs'
import { memoByVersion } from '@quendal/content-ir/tables/memo-by-version'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { humanizeLabel } from '@quendal/kit/format'
import { useEnsureKindRenderable } from '@quendal/rich-content/blocks/kind-views/use-ensure-kind-renderable'
import { captureRichContentError, reportKindComponentIncident } from '@quendal/rich-content/diagnostics'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { useKindVersion } from '@quendal/rich-content/kinds/registries/use-kind-version'
import { useEffect } from 'react'
import { awaitHostLoader, useHostCapability } from '../../host'

/**
 * Each answer is stored beside the version that it was worked out for, so one from before a
 * registry change can be told apart.
 */
const renderableKinds = new Map<string, { readonly version: unknown; readonly value: boolean }>()
/** Each kind is told once for each place in a value, however often it is drawn. */
const reported = new Set<string>()

interface JsonKindMarkerNoticeProps {
  markers: readonly FoundKind[]
  /** The value is drawn as its kind already. */
  rendered?: boolean
}

/** Says over a JSON block that its value names a kind, and isn't drawn as one. */
export function JsonKindMarkerNotice({ markers, rendered = false }: JsonKindMarkerNoticeProps) {
  const [marker] = markers
  const slug = marker?.slug
  useEnsureKindRenderable(slug)
  const version = useKindVersion(slug)
  const isRenderable =
    slug !== undefined && memoByVersion(renderableKinds, slug, version, () => kindRegistry.isRenderableKind(slug))
  const hasRegistry = useHostCapability('kindRegistry') !== undefined
  // Without the host's registry, an unknown kind means nothing yet while there is still a loader
  // to wait for.
  const isSettled = hasRegistry || !awaitHostLoader()
  // A renderable kind is ready at once. Any other has to wait until the registry is settled and
  // its schema is no longer pending.
  const isReady = isRenderable || (isSettled && (!slug || kindRegistry.schemaState?.(slug) !== 'pending'))
  const path = marker?.path

  useEffect(() => {
    if (slug === undefined || !isRenderable || isTableKindSlug(slug)) return
    // The path is part of the key, so one kind at two places is reported twice, while the same
    // place drawn again stays silent.
    const key = `${slug}:${path}`
    if (reported.has(key)) return
    reported.add(key)
    reportEscapedKind(slug, path || 'root')
  }, [slug, path, isRenderable])

  // A value drawn as its kind still gets the notice if the first kind named in it can't be
  // rendered.
  if (slug === undefined || (rendered && isRenderable) || !isReady) return null
  const name = <span className="font-medium">{humanizeLabel(slug)}</span>
  // Three markers give " (+2 more)", as the first is named in the sentence itself.
  const others = markers.length > 1 ? ` (+${markers.length - 1} more)` : ''
  return (
    <p className="my-1 flex items-start gap-1.5 text-footnote text-warning-ink">
      <TriangleAlertGlyph className="mt-0.5 size-3 shrink-0" />
      <span>
        {isRenderable ? (
          <>
            This JSON contains a {name} Shape instance that is not rendering as its component — this is a pipeline
            defect and has been reported.
          </>
        ) : (
          <>
            This JSON declares a Shape ({name}) that isn't registered on this platform — check the name, or create the
            Shape to render it properly.
          </>
        )}
        {others}
      </span>
    </p>
  )
}

function reportEscapedKind(slug: string, place: string): void {
  captureRichContentError({
    source: 'content-ir',
    relation: slug,
    recoverable: true,
    message: `Registered kind "${slug}" rendered as a raw JSON code block — it escaped the promotion path (path: ${place}).`,
    hint: 'The accumulator/splitter should have promoted this region (or embedded-kind recovery should have caught it). Find which arrival path delivered it.',
  })
  reportKindComponentIncident({
    kind: slug,
    errorType: 'kind_escaped_render',
    message: `Registered kind "${slug}" rendered as a raw JSON code block (escaped the promotion path at ${place}).`,
  })
}
