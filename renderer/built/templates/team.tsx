/*
 * Shows the team from useTeam: its member count, its placed items and a link to its numbers. An
 * empty name gives the title "Team"; one member reads "1 person", while 0 reads "0 people".
 */
import { useTeam } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Page, QuietLink } from './pieces/page'
import { PlacedItems } from './pieces/placed'

export default function Team() {
  const team: SiteData['team'] = useTeam()
  return (
    <Page title={team.name || 'Team'} line={team.description}>
      <p className="text-muted-foreground text-sm">{team.members === 1 ? '1 person' : `${team.members} people`}</p>
      <PlacedItems icon="users" empty="This team has put nothing here yet." />
      <p>
        <QuietLink href={team.dashboardHref}>See the team’s numbers</QuietLink>
      </p>
    </Page>
  )
}
