import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import type { MouseEvent } from 'react'
import type { FrameMenu, FrameMenuItem } from '../site-model/frames'
import { menuChildren, menuGroups, menuTrail } from '../site-model/menus'
import { siteAddress } from '../site-model/site-path'
import type { LinkComponent } from './site-link'

interface MenuProps {
  menu: FrameMenu
  /** Stands before the paths of the site. */
  base: string
  currentId: string | null
  link: LinkComponent
}

export interface OrgSpaceMenuProps extends MenuProps {
  collapsible?: boolean
}

const GROUP_LABEL = 'px-2 py-1 font-medium text-footnote text-muted-foreground'

/** The menu of a section, with its pages, forms and tools in groups. */
export function OrgSpaceMenu({ collapsible = false, ...props }: OrgSpaceMenuProps) {
  const { items } = props.menu
  const trail = menuTrail(items, props.currentId)
  return menuGroups(items).map(({ key, label, items: tops }) =>
    collapsible ? (
      <details key={key} data-org-space-menu-group={key} open={tops.some(({ id }) => trail.has(id))} className="group">
        <summary className={`focus-ring flex cursor-pointer items-center gap-1 rounded-control ${GROUP_LABEL}`}>
          {label}
          <ChevronDownGlyph className="size-3.5 group-open:rotate-180" />
        </summary>
        <MenuItems {...props} items={tops} trail={trail} />
      </details>
    ) : (
      <div key={key} data-org-space-menu-group={key} className="pb-3">
        <p className={GROUP_LABEL}>{label}</p>
        <MenuItems {...props} items={tops} trail={trail} />
      </div>
    ),
  )
}

interface MenuItemsProps extends MenuProps {
  items: readonly FrameMenuItem[]
  /** The ids from the current item up to the top. */
  trail: ReadonlySet<string>
}

const MenuItems = ({ items, ...props }: MenuItemsProps) => (
  <ul>
    {items.map((item) => (
      <OrgSpaceMenuItem key={item.id} {...props} item={item} />
    ))}
  </ul>
)

export interface OrgSpaceMenuItemProps extends MenuProps {
  item: FrameMenuItem
  trail: ReadonlySet<string>
}

/** Deeper ones stand under each other, so that a narrow menu still has room for their titles. */
const DEEPEST_INDENT = 5

export function OrgSpaceMenuItem({ item, trail, ...props }: OrgSpaceMenuItemProps) {
  const { menu, base, currentId, link: Link } = props
  const isCurrent = item.id === currentId
  const isOnTrail = trail.has(item.id) && !isCurrent
  const children = menuChildren(menu.items, item.id)
  const look = isCurrent ? 'bg-fill-secondary font-medium' : isOnTrail ? 'text-foreground' : 'text-muted-foreground'
  return (
    <li>
      <Link
        href={siteAddress(base, item.path)}
        aria-current={isCurrent ? 'page' : undefined}
        data-org-space-menu-open={isOnTrail ? '' : undefined}
        data-tap-target=""
        title={item.title}
        style={{ paddingInlineStart: `${0.5 + 0.75 * Math.min(Math.max(item.depth, 0), DEEPEST_INDENT)}rem` }}
        className={`flex min-h-11 items-center rounded-control pe-2 text-callout hover:bg-fill-tertiary focus-ring md:min-h-8 ${look}`}
      >
        <span dir="auto" className="truncate">
          {item.title}
        </span>
      </Link>
      {children.length > 0 && <MenuItems {...props} items={children} trail={trail} />}
    </li>
  )
}

export interface OrgSpaceMenuDisclosureProps extends MenuProps {
  /** Also in a wide window. */
  always?: boolean
}

/** The menu where there is no room for it beside the page. */
export function OrgSpaceMenuDisclosure({ always = false, ...props }: OrgSpaceMenuDisclosureProps) {
  const current = props.menu.items.find(({ id }) => id === props.currentId)
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: a key on a link is a click too.
    <details
      data-org-space-menu="disclosure"
      className={`group/pages rounded-lg border ${always ? '' : 'md:hidden'}`}
      onClick={closeAfterLink}
    >
      <summary className="flex min-h-11 cursor-pointer items-center gap-1.5 rounded-lg px-3 focus-ring">
        <span dir="auto" className="min-w-0 truncate">
          Pages{current && <span className="text-muted-foreground"> · {current.title}</span>}
        </span>
        <ChevronDownGlyph className="ms-auto size-4 shrink-0 group-open/pages:rotate-180" />
      </summary>
      <nav aria-label="Pages" className="border-t p-2">
        <OrgSpaceMenu {...props} collapsible />
      </nav>
    </details>
  )
}

/** The page that was chosen would else stand below the open list. */
function closeAfterLink({ currentTarget, target }: MouseEvent<HTMLDetailsElement>): void {
  if (target instanceof Element && target.closest('a[href]')) currentTarget.open = false
}
