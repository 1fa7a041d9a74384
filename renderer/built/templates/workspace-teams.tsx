/*
 * Lists the teams from useTeams, or an invitation when there are none. The path is both the row's
 * link and its key, so it has to differ between teams. A count of 1 reads "1 person", and 0 reads
 * "0 people".
 */
import { useTeams } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { Invitation, SectionPage } from './pieces/page'

export default function WorkspaceTeams() {
  const { teams }: SiteData['teams'] = useTeams()
  return (
    <SectionPage line="Who works with whom.">
      {teams.length > 0 ? (
        <Rows>
          {teams.map((team) => (
            <Row
              key={team.path}
              icon="users"
              title={team.name}
              end={team.members === 1 ? '1 person' : `${team.members} people`}
              href={team.path}
            />
          ))}
        </Rows>
      ) : (
        <Invitation icon="users" line="There is no team yet." />
      )}
    </SectionPage>
  )
}
