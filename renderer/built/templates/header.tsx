/*
 * Draws the bar at the top of the site: the company's mark and name, the main menu, and either the
 * account menu or a link to sign in. Below the md width the main menu is hidden and PhoneMenu
 * takes over with the same nav.header items, so one of the two shows at any width. A second row of
 * links follows when nav.doors has entries.
 */
import { AccountMenu, PhoneMenu, useCompany, useNav, useViewer } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'

export default function Header() {
  // With a logo, both the image and the abbreviation are drawn, and the data-missing attribute on
  // the image decides which one is seen. The abbreviation has to stay a later sibling of the
  // image, because the peer classes only reach elements after it. Both are kept from screen
  // readers, by the empty alt and aria-hidden, since the name stands beside them.
  const company: SiteData['company'] = useCompany()
  // The item marked current gets aria-current, which screen readers announce and the
  // aria-[current=page] classes use for its look, so the two can't drift apart.
  const nav: SiteData['nav'] = useNav()
  // Only the choice between the account menu and the sign-in link depends on this.
  const { signedIn }: SiteData['viewer'] = useViewer()
  return (
    <header className="border-b bg-background">
      <div className="mx-auto flex min-h-16 w-full max-w-6xl items-center gap-3 px-4 sm:px-6">
        {/* However long the company's name is, half of the line is the menu's. */}
        <a
          href={nav.home}
          className="focus-ring flex min-h-11 min-w-8 items-center gap-2.5 rounded-lg font-semibold md:max-w-1/4"
        >
          {company.logo ? (
            <>
              <img
                src={company.logo.url}
                alt=""
                className="peer size-8 shrink-0 rounded-md object-contain data-missing:hidden"
              />
              {/* In its place when it doesn't come, as without a network. */}
              <span
                aria-hidden="true"
                className="hidden size-8 shrink-0 place-items-center rounded-md bg-primary text-primary-foreground text-xs peer-data-missing:grid"
              >
                {company.abbreviation}
              </span>
            </>
          ) : (
            <span
              aria-hidden="true"
              className="grid size-8 shrink-0 place-items-center rounded-md bg-primary text-primary-foreground text-xs"
            >
              {company.abbreviation}
            </span>
          )}
          <span dir="auto" className="truncate" title={company.name}>
            {company.name}
          </span>
        </a>
        <nav aria-label="Main" className="flex min-w-0 flex-1 flex-wrap items-center gap-x-1 py-2 max-md:hidden">
          {nav.header.map((item) => (
            <a
              key={item.path}
              href={item.path}
              aria-current={item.current ? 'page' : undefined}
              className="focus-ring wrap-anywhere rounded-lg px-2.5 py-1.5 text-muted-foreground text-sm hover:text-foreground aria-[current=page]:font-medium aria-[current=page]:text-foreground"
            >
              {item.label}
            </a>
          ))}
        </nav>
        <div className="ms-auto flex min-w-0 items-center gap-1 max-md:shrink-0 md:max-w-1/4">
          {signedIn ? (
            <AccountMenu className="min-w-0" />
          ) : (
            <a href={nav.signInHref} className="focus-ring rounded-lg px-2.5 py-1.5 font-medium text-sm">
              Sign in
            </a>
          )}
          <PhoneMenu className="shrink-0 md:hidden" items={nav.header} />
        </div>
      </div>
      {nav.doors.length > 0 && (
        <nav aria-label="More of this company" className="border-t">
          <div className="mx-auto flex w-full max-w-6xl flex-wrap items-center gap-x-4 px-4 sm:px-6">
            {nav.doors.map((door) => (
              <a
                key={door.href}
                href={door.href}
                className="focus-ring wrap-anywhere inline-flex min-h-11 items-center rounded-lg text-muted-foreground text-sm hover:text-foreground sm:min-h-9"
              >
                {door.label}
              </a>
            ))}
          </div>
        </nav>
      )}
    </header>
  )
}
