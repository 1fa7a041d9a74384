import { dbOfClient, listAll, type PageConnection, projects } from '@quendal/data'
import { useReReadOnChange } from '@quendal/data/changes/use-re-read-on-change'
import { useCallback, useState } from 'react'
import { KitButton } from '../../kit/button'
import { Note, Row, Section } from './section'
import { useAnswer } from './use-answer'
import { useOrganization } from './use-organization'

function firstProjects({ backendClient }: PageConnection, organizationId: string) {
  return listAll(dbOfClient(backendClient), projects.projects, (rows) => rows.eq('organization_id', organizationId), {
    columns: ['id', 'name', 'status'],
    orderBy: 'name',
    limit: 4,
  })
}

/** Shows what the one database read gives. It is read anew each time that this is mounted. */
function ProjectRows({ connection, organizationId }: { connection: PageConnection; organizationId: string }) {
  const read = useAnswer(useCallback(() => firstProjects(connection, organizationId), [connection, organizationId]))
  if (read.at === 'waiting') return <div aria-busy />
  if (read.at === 'failed') return <Note failed>{read.sentence}</Note>
  if (read.value.length === 0) return <Note>This organization has no projects yet.</Note>
  return read.value.map(({ id, name, status }) => (
    <Row key={id} name={name} data-built-project={name} className="first-letter:uppercase">
      {status.replaceAll('_', ' ')}
    </Row>
  ))
}

export function Projects({ connection }: { connection: PageConnection | null }) {
  const { organizationId } = useOrganization(connection)
  const [round, setRound] = useState(0)
  useReReadOnChange({ recordType: 'project' }, () => setRound((before) => before + 1))
  if (!connection || !organizationId) {
    return (
      <Section title="Projects">
        <Note>Your organization’s projects show here.</Note>
      </Section>
    )
  }
  const readAgain = (
    <KitButton size="sm" onClick={() => setRound(round + 1)}>
      Read Again
    </KitButton>
  )
  return (
    <Section title="Projects" action={readAgain} data-built-read="">
      <ProjectRows key={round} connection={connection} organizationId={organizationId} />
    </Section>
  )
}
