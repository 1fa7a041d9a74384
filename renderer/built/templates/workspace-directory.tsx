/*
 * Lists the people from usePeople, or an invitation when there are none. A person without a title
 * shows the role instead. Without an email the row has no link and takes the name as its key, so
 * two such people need different names.
 */
import { usePeople } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { Invitation, SectionPage } from './pieces/page'

export default function WorkspaceDirectory() {
  const { people }: SiteData['people'] = usePeople()
  return (
    <SectionPage line="Everybody who works here.">
      {people.length > 0 ? (
        <Rows>
          {people.map((person) => (
            <Row
              key={person.email ?? person.name}
              icon="user"
              title={person.name}
              line={person.title ?? person.role}
              end={person.email}
              href={person.email ? `mailto:${person.email}` : null}
            />
          ))}
        </Rows>
      ) : (
        <Invitation icon="users" line="Nobody is listed here yet." />
      )}
    </SectionPage>
  )
}
