/*
 * Draws the foot of the site from what three hooks return, so it takes no props. The upper row
 * holds the company's name and contact details, the links in nav.footer and the company's own
 * links. The lower row holds the year, the privacy and terms links and, if the site shows it, the
 * "Made with" link. Optional parts test their own value just before they are drawn, so a missing
 * one leaves no empty line or list behind.
 */
import { fmt, PlatformMark, useCompany, useNav, useSite } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'

export default function Footer() {
  // The name is drawn in any case, each contact line only if it has a value. A phone number
  // becomes a link only when phoneHref is there too, and is plain text otherwise. The bdi around
  // it keeps its digits and signs in order when the text around them runs from right to left.
  const company: SiteData['company'] = useCompany()
  // The path of an item is both its link and its React key, so two items in nav.footer must not
  // share one.
  const nav: SiteData['nav'] = useNav()
  // Only madeWithShown decides on the last link; the privacy and terms links don't depend on it.
  const site: SiteData['site'] = useSite()
  // The three blocks of the upper row wrap below each other when the window is narrow. A company
  // link opens in a new tab only when it is marked external.
  return (
    <footer className="border-t">
      <div className="mx-auto flex w-full max-w-6xl flex-col gap-6 px-4 py-8 text-sm sm:px-6">
        <div className="flex flex-wrap gap-x-12 gap-y-6">
          <div className="flex min-w-0 flex-1 basis-56 flex-col gap-1 text-muted-foreground">
            <p dir="auto" className="wrap-anywhere font-medium text-foreground">
              {company.name}
            </p>
            {company.contact.address && <p className="wrap-anywhere">{company.contact.address}</p>}
            {company.contact.hours && <p className="wrap-anywhere">{company.contact.hours}</p>}
            {company.contact.phone && (
              <p className="wrap-anywhere">
                {company.contact.phoneHref ? (
                  <a href={company.contact.phoneHref} className="focus-ring rounded hover:text-foreground">
                    <bdi>{company.contact.phone}</bdi>
                  </a>
                ) : (
                  <bdi>{company.contact.phone}</bdi>
                )}
              </p>
            )}
            {company.contact.email && (
              <p className="wrap-anywhere">
                <a href={`mailto:${company.contact.email}`} className="focus-ring rounded hover:text-foreground">
                  {company.contact.email}
                </a>
              </p>
            )}
          </div>
          <nav aria-label="All pages" className="min-w-0 flex-1 basis-56">
            <ul className="columns-2 gap-6">
              {nav.footer.map((item) => (
                <li key={item.path}>
                  <a
                    href={item.path}
                    className="focus-ring wrap-anywhere inline-flex min-h-8 items-center rounded text-muted-foreground hover:text-foreground"
                  >
                    {item.label}
                  </a>
                </li>
              ))}
            </ul>
          </nav>
          {company.links.length > 0 && (
            <ul className="min-w-0 flex-1 basis-40">
              {company.links.map((link) => (
                <li key={link.href}>
                  <a
                    href={link.href}
                    target={link.external ? '_blank' : undefined}
                    className="focus-ring inline-flex min-h-8 items-center gap-2 rounded text-muted-foreground hover:text-foreground"
                  >
                    {link.mark && <PlatformMark name={link.mark} size={16} />}
                    <span className="wrap-anywhere">{link.label}</span>
                  </a>
                </li>
              ))}
            </ul>
          )}
        </div>
        <div className="flex flex-wrap items-center gap-x-5 gap-y-1 text-muted-foreground">
          <span className="wrap-anywhere">
            © {fmt.year()} {company.name}
          </span>
          <a
            href={site.privacyHref}
            className="focus-ring inline-flex min-h-8 items-center rounded hover:text-foreground"
          >
            Privacy
          </a>
          <a
            href={site.termsHref}
            className="focus-ring inline-flex min-h-8 items-center rounded hover:text-foreground"
          >
            Terms
          </a>
          {site.madeWithShown && (
            <a
              href={site.madeWithHref}
              target="_blank"
              className="focus-ring inline-flex min-h-8 items-center rounded hover:text-foreground"
              rel="noopener"
            >
              Made with Quendal
            </a>
          )}
        </div>
      </div>
    </footer>
  )
}
