/*
 * Draws the first page of the site: a welcome, then the company's numbers, services, sections and
 * contact details, in that order. Each block between the welcome and the contact details appears
 * only when there is something in it. If services and both sources of sections are empty, an
 * invitation stands there instead.
 */
import { KpiBoard, useCompany, useKpis, useNav, useSections, useViewer } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Contact } from './pieces/contact'
import { Row, Rows, SectionCards } from './pieces/lists'
import { Invitation, Part, PrimaryLink } from './pieces/page'

export default function Home() {
  const company: SiteData['company'] = useCompany()
  const nav: SiteData['nav'] = useNav()
  const sections: SiteData['sections'] = useSections()
  // The board needs both a viewer who manages the site and a value here, so other visitors don't
  // see even its heading.
  const kpis: SiteData['kpis'] = useKpis()
  const viewer: SiteData['viewer'] = useViewer()
  // The invitation shows only when neither "What we offer" nor "Look around" does. With no
  // sections, two entries in nav.sections and no services this is false, and the cards are made
  // from those two entries. The numbers don't count here, so a manager can see them together with
  // the invitation.
  const isEmpty = sections.length === 0 && nav.sections.length === 0 && company.services.length === 0
  // A service of 45 minutes ends in "45 min"; with no minutes, or 0, the end of its row stays
  // empty.
  return (
    <div className="mx-auto flex w-full max-w-6xl flex-col gap-10 px-4 py-10 sm:px-6 sm:py-14">
      <header className="flex flex-col items-start gap-4">
        <h1
          dir="auto"
          className="wrap-anywhere max-w-2xl text-balance font-semibold text-3xl leading-tight sm:text-4xl"
        >
          {company.welcome ?? company.name}
        </h1>
        {company.about && (
          <p dir="auto" className="wrap-anywhere max-w-prose text-muted-foreground">
            {company.about}
          </p>
        )}
        {company.booking && <PrimaryLink href={company.booking.href}>{company.booking.label}</PrimaryLink>}
      </header>
      {viewer.manages && kpis && (
        <Part title="Your numbers">
          <KpiBoard adminOnly />
        </Part>
      )}
      {company.services.length > 0 && (
        <Part title="What we offer">
          <Rows>
            {company.services.map((service) => (
              <Row
                key={service.name}
                title={service.name}
                line={service.description}
                end={service.minutes ? `${service.minutes} min` : null}
              />
            ))}
          </Rows>
        </Part>
      )}
      {sections.length + nav.sections.length > 0 && (
        <Part title="Look around">
          <SectionCards sections={sections.length > 0 ? sections : nav.sections} />
        </Part>
      )}
      {isEmpty && (
        <Invitation
          icon="panels-top-left"
          line="This site has just begun. Come back soon, or write to us until then."
        />
      )}
      <Contact />
    </div>
  )
}
