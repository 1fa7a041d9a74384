import { useMine } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { SentRequests } from './pieces/mine'
import { Invitation, Part, SectionPage } from './pieces/page'

export default function PortalApplications() {
  const mine: SiteData['mine'] = useMine()
  return (
    <SectionPage line="Start an application, or open one you have.">
      {mine.forms.length > 0 && (
        <Part title="To fill in">
          <Rows>
            {mine.forms.map((form) => (
              <Row key={form.href} icon="clipboard-list" title={form.title} href={form.href} />
            ))}
          </Rows>
        </Part>
      )}
      <SentRequests lists={mine.lists} />
      {mine.forms.length + mine.lists.length === 0 && (
        <Invitation
          icon="clipboard-check"
          line="There is nothing to apply for right now. When there is, you start here."
        />
      )}
    </SectionPage>
  )
}
