import { listOf } from '@quendal/data/stored-values'
import { MenuGlyph } from '@quendal/icons/glyphs'
import { isRecord, textOf } from '@quendal/kit/unknown-value'
import { checkedHref } from './addresses'
import type { DrawContext } from './draw-context'
import { marksOf, type PrimitiveDrawing, textProp } from './part-props'

/** In pixels: with large text a narrow header would else have no room for both menus. */
const SUMMARY =
  'flex size-[44px] cursor-pointer list-none items-center justify-center focus-ring [&::-webkit-details-marker]:hidden'
const ROW = 'wrap-anywhere flex min-h-11 items-center rounded-control px-3 py-1.5 focus-ring hover:bg-fill-secondary'

function linksOf(items: unknown) {
  return listOf(items)
    .filter(isRecord)
    .flatMap(({ path, href, label, current }) => {
      const address = checkedHref(path ?? href)
      return address === null ? [] : [{ href: address, label: textOf(label ?? ''), current: Boolean(current) }]
    })
}

/** The site's pages, where the header has no room for them. */
export function phoneMenu(drawing: PrimitiveDrawing) {
  const { className, items, label } = drawing.node.props
  return (
    <details {...marksOf(drawing)} data-site-phone-menu="" className={textProp(className)}>
      <summary aria-label={textProp(label) || 'Menu'} className={`${SUMMARY} rounded-control hover:bg-fill-secondary`}>
        <MenuGlyph className="size-5" />
      </summary>
      <div
        data-site-menu-sheet=""
        className="fixed inset-x-0 top-16 z-50 max-h-[calc(100dvh-4rem)] overflow-y-auto overscroll-contain border-b bg-popover p-2 text-popover-foreground shadow-popover"
      >
        <nav aria-label="Main">
          {linksOf(items).map(({ href, label: text, current }) => (
            <a
              key={`${href} ${text}`}
              href={href}
              aria-current={current ? 'page' : undefined}
              className={`${ROW} aria-[current=page]:bg-fill-secondary aria-[current=page]:font-medium`}
            >
              {text}
            </a>
          ))}
        </nav>
      </div>
    </details>
  )
}

function Portrait({ viewer: { avatarUrl, email } }: Pick<DrawContext, 'viewer'>) {
  if (avatarUrl?.startsWith('https://')) {
    return <img src={avatarUrl} alt="" referrerPolicy="no-referrer" className="size-[32px] rounded-full object-cover" />
  }
  const [initial = ''] = email ?? ''
  return (
    <span
      aria-hidden
      className="grid size-[32px] place-items-center rounded-full bg-fill-secondary font-medium uppercase"
    >
      {initial}
    </span>
  )
}

/** The signed-in person's menu; nothing for anyone else. */
export function accountMenu(drawing: PrimitiveDrawing) {
  const { node, context } = drawing
  const { viewer, parts, slug, homeHref: siteHome } = context
  if (!viewer.signedIn) return null
  const { accountCorner, themeToggle: ThemeToggle, signOut: SignOut } = parts
  const [accountHref, homeHref] = [checkedHref(viewer.accountHref), checkedHref(viewer.homeHref)]
  const marks = marksOf(drawing)
  const className = textProp(node.props.className) ?? ''
  const menu = (
    <details
      {...(!accountCorner && marks)}
      data-site-account-menu=""
      className={`relative shrink-0 ${accountCorner ? '' : className}`}
    >
      <summary aria-label={textProp(node.props.label) || 'Your account'} className={`${SUMMARY} rounded-full`}>
        <Portrait viewer={viewer} />
      </summary>
      <div className="absolute end-0 z-50 w-64 max-w-[calc(100vw-2rem)] rounded-lg border bg-popover p-1.5 text-popover-foreground shadow-popover">
        <p className="wrap-anywhere px-3 py-1.5 text-callout text-muted-foreground">{viewer.email}</p>
        {accountHref && (
          <a href={accountHref} className={ROW}>
            Account
          </a>
        )}
        {homeHref && viewer.homeLabel && (
          <a href={homeHref} data-site-account-home="" className={ROW}>
            {viewer.homeLabel}
          </a>
        )}
        {ThemeToggle && (
          <div data-site-theme-switch="" className="flex items-center justify-between px-3 py-1.5">
            Theme
            <ThemeToggle />
          </div>
        )}
        {SignOut && <SignOut slug={slug} redirectTo={siteHome} />}
      </div>
    </details>
  )
  if (!accountCorner) return menu
  return (
    <div {...marks} data-site-account-corner="" className={`flex min-w-0 items-center gap-2 ${className}`}>
      {accountCorner}
      {menu}
    </div>
  )
}
