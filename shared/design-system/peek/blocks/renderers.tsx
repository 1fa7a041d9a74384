// The two hooks through which the app draws what the design system cannot.

import { isGiven } from '@quendal/design-system/children'
import { useOrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use, useMemo } from 'react'
import { tellMistake } from '../mistakes'
import { PeekText } from '../pieces/text'
import type { PeekEntityRef, PeekPartBlock } from './block'

/**
 * An answer that isGiven turns down passes the part on to the next renderer out, and in the end to
 * the fallback in PeekPart.
 */
export type PeekPartRenderer = (part: PeekPartBlock) => ReactNode
/**
 * Besides the entity's own fields it gets the name and the truncating class that PeekEntity uses
 * itself, so a custom drawing can be cut the same way.
 */
export type PeekEntityRenderer = (entity: PeekEntityRef & { name: string; className: string }) => ReactNode

const PartContext = sharedContext<PeekPartRenderer | null>('@quendal/design-system/peek-part-renderer', null)
const EntityContext = sharedContext<PeekEntityRenderer | null>('@quendal/design-system/peek-entity-renderer', null)

/** Providers chain: what this one does not answer, the next one out is asked. */
export function PeekPartRendererProvider({ render, children }: { render: PeekPartRenderer; children?: ReactNode }) {
  const outer = use(PartContext)
  // Made anew only when render or outer changes; a render function written inline therefore gives
  // the context a new value each time, and its readers render again.
  const chained = useMemo<PeekPartRenderer>(
    () => (part) => {
      const answer = render(part)
      // The outer function is itself chained, so this one call walks all the way out; with no
      // provider further out the result is undefined.
      return isGiven(answer) ? answer : outer?.(part)
    },
    [render, outer],
  )
  return <PartContext value={chained}>{children}</PartContext>
}

/**
 * Unlike the part renderers these do not chain: the nearest provider hides those further out, and
 * what it leaves unanswered goes straight to the fallback in PeekEntity.
 */
export function PeekEntityRendererProvider({ render, children }: { render: PeekEntityRenderer; children?: ReactNode }) {
  return <EntityContext value={render}>{children}</EntityContext>
}

export const usePeekPartRenderer = (): PeekPartRenderer | null => use(PartContext)

export function PeekPart({ part }: { part: PeekPartBlock }) {
  const render = usePeekPartRenderer()
  const answer = render?.(part)
  if (isGiven(answer)) return answer
  // Only a missing provider is reported. One that is there but gives no answer falls through to
  // the plain drawing below in silence.
  if (!render) {
    const name = Object.hasOwn(part, 'token') ? `${part.part}:${part.token}` : part.part
    tellMistake(
      `[Peek] part "${name}" drawn with no PeekPartRendererProvider above it — the app's own rendering (custom fields, access notice, thumbnails, formatted text) is missing here`,
    )
  }
  if (part.part === 'access') return <p className="text-muted-foreground">Not available</p>
  return part.part === 'markdown' ? (
    <PeekText breaks clamp={part.clamp}>
      {part.text}
    </PeekText>
  ) : null
}

export function PeekEntity({ entity, name }: { entity: PeekEntityRef; name: string }) {
  const { EntityRef } = useOrvekDataTableHost()
  const className = 'min-w-0 max-w-full truncate'
  // The spread comes first, so the given name and class win over fields of the same name on the
  // entity.
  const answer = use(EntityContext)?.({ ...entity, name, className })
  if (isGiven(answer)) return answer
  if (!EntityRef) return <span className={className}>{name}</span>
  return (
    <EntityRef
      token={entity.token}
      id={entity.id}
      className={className}
      openInNewTab={entity.newTab}
      alwaysShowActions={entity.showActions}
    >
      {name}
    </EntityRef>
  )
}
