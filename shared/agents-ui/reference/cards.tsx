import type { DirectiveItem } from '@quendal/content-ir/directives'
import type { DirectiveRenderer } from '../directives/renderers'
import { ReferenceCardView, type ReferenceView } from './card-view'
import { fallbackIdentityOf } from './identity'
import { References } from './references'
import { useReference } from './use-reference'

const STATUS = {
  idle: 'loading',
  loading: 'loading',
  missing: 'missing',
  ready: 'ready',
  fallback: 'fallback',
} as const

function ReferenceCard({ item, type }: { item: DirectiveItem; type: string }) {
  const { name, description, navigate, href, door, ...reference } = useReference(item, type, 'card')
  const status = STATUS[reference.status] ?? 'fallback'
  const view: ReferenceView = {
    status,
    name,
    description: (status === 'ready' && description) || null,
    trashed: door.trashed,
    portal: door.peek,
    newTabHref: door.trashed ? null : reference.newTabHref,
    openTitle: door.title,
    ...(reference.canOpen &&
      (href
        ? { href, ...(navigate && { navigate }) }
        : { onOpen: () => door.activate(), openLabel: door.door?.kind === 'address' ? 'Quick look' : 'Open' })),
  }
  return <ReferenceCardView noun={type} view={view} fallbackIdentity={fallbackIdentityOf(type)} />
}

/** The agents or workflows that an agent names, as cards. */
export const ReferenceCardsRenderer: DirectiveRenderer = ({ directive: { items, noun } }) => (
  <div className="grid min-w-0 grid-cols-[repeat(auto-fill,minmax(min(16rem,100%),1fr))] gap-2">
    <References items={items} type={noun} Reference={ReferenceCard} />
  </div>
)
