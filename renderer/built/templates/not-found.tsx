/*
 * Tells a visitor that the address leads nowhere, and links to the first page.
 */
import { useNav } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { Page, Part, PrimaryLink } from './pieces/page'

export default function NotFound() {
  // The list of other pages needs at least two footer entries: with one or none, the link to
  // nav.home stands alone, without a heading over a list that hardly helps.
  const nav: SiteData['nav'] = useNav()
  return (
    <Page title="This page is not here" line="It may have moved, or the address has a mistake in it.">
      <p>
        <PrimaryLink href={nav.home}>Go to the first page</PrimaryLink>
      </p>
      {nav.footer.length > 1 && (
        <Part title="Or go on here">
          <Rows>
            {nav.footer.map((item) => (
              <Row key={item.path} icon="arrow-right" title={item.label} href={item.path} />
            ))}
          </Rows>
        </Part>
      )}
    </Page>
  )
}
