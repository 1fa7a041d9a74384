import { type DirectiveItem, itemDescription, itemFacts, ownItemTitle, withKind } from '@quendal/content-ir/directives'
import { MaximizeGlyph } from '@quendal/icons/glyphs'
import { fieldLabel } from '@quendal/kit/format'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { ReactNode } from 'react'
import type { ItemPlace } from './card-words'
import { useDirectives } from './host'
import { fromHost, HostPart } from './host-calls'

/** Side by side with its title only where there is room. */
const DETAILS = 'hidden min-w-0 flex-1 text-muted-foreground @md:flex'

function Details({ item, titleColumn, noun }: { item: DirectiveItem; titleColumn: string | null; noun: string }) {
  const { valueLabel } = useDirectives()
  const others = Object.fromEntries(Object.entries(item).filter(([key]) => key !== titleColumn))
  const facts = itemFacts(others)
  if (facts.length === 0) {
    const description = itemDescription(item)
    return description && <span className={`${DETAILS} line-clamp-1`}>{description}</span>
  }
  return (
    <span className={`${DETAILS} flex-wrap gap-x-3`}>
      {facts.map(({ key, value }) => (
        <span key={key} data-item-fact={key} className="wrap-anywhere min-w-0">
          {fieldLabel(key)}{' '}
          <span className="text-foreground">
            {fromHost('valueLabel', valueLabel, { noun, field: key, value }) || value}
          </span>
        </span>
      ))}
    </span>
  )
}

/** An item that names no record yet: what would be created, or what an action is given. */
export function DirectiveItemRow({ item, index, total, words, directive }: ItemPlace) {
  const host = useDirectives()
  const ownTitle = ownItemTitle(item, words.titleColumn)
  const title = ownTitle ?? 'No title'
  const named = withKind(item, fromHost('itemKind', host.itemKind, directive.slug))
  const itemKind = named && String(named[KIND_KEY])
  const face: ReactNode = (
    <>
      <span
        data-item-name=""
        data-item-untitled={ownTitle ? undefined : ''}
        className={ownTitle ? 'wrap-anywhere min-w-0' : 'text-muted-foreground italic'}
      >
        {title}
      </span>
      <Details item={item} titleColumn={words.titleColumn} noun={directive.noun} />
    </>
  )
  const open = () =>
    fromHost('openItem', host.openItem, {
      item: named ?? item,
      itemKind,
      title,
      subtitle: `${words.title} · item ${index + 1} of ${total}`,
      directive: directive.slug,
      index,
      total,
    })
  return (
    <li className="flex min-w-0 items-center gap-1">
      {host.openItem ? (
        <button
          type="button"
          title="Open to read it"
          className="focus-ring -mx-1.5 flex min-h-7 min-w-0 flex-1 items-center gap-3 rounded-md px-1.5 text-start hover:bg-accent"
          onClick={open}
        >
          {face}
          <MaximizeGlyph className="ms-auto size-3.5 shrink-0 text-muted-foreground" />
        </button>
      ) : (
        <span className="flex min-h-7 min-w-0 flex-1 items-center gap-3">{face}</span>
      )}
      <HostPart
        name="renderCopy"
        draw={host.renderCopy}
        props={{ label: ownTitle ?? `this ${words.noun}`, value: item, kind: itemKind, size: 'xs' as const }}
      />
    </li>
  )
}
