/*
 * Explains that customers are handled on the web site and links there. The address is
 * site.moduleHrefs.crm from useSite, and the link is drawn without a check for it.
 */
import { useSite } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Invitation, Page, PrimaryLink } from './pieces/page'

export default function WorkspaceCrm() {
  const site: SiteData['site'] = useSite()
  return (
    <Page title="Customers" line="Everybody whom you sell to or look after.">
      <Invitation icon="users" line="This part opens on the web site.">
        <PrimaryLink href={site.moduleHrefs.crm}>Open customers</PrimaryLink>
      </Invitation>
    </Page>
  )
}
