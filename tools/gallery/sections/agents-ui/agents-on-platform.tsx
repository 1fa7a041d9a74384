import { annotationsDb } from '@quendal/agents-ui/host'
import DirectiveTier from '@quendal/agents-ui/receipts/directive-tier'
import { dbWithOrganization, insert, platform, projects } from '@quendal/data'
import { Button } from '@quendal/design-system/control-button'
import { DEMO_CONVERSATION, DEMO_ORGANIZATIONS } from '@quendal/local-platform/demo'
import { useState } from 'react'
import { Example } from '../../example'
import { useSwitches } from '../../switches'

export const title = 'Directives on the local platform'

const { comment, id: conversationId } = DEMO_CONVERSATION
const REPLY = JSON.stringify({
  __kind: 'directive_v1_action_comment_reply',
  items: [{ to: comment.handle, body: comment.reply }],
})

/** Does what the agent service does once a person has approved the proposal. */
async function createProject(name: string, tasks: readonly { name: string }[]): Promise<void> {
  const client = await annotationsDb()
  const organization_id = DEMO_ORGANIZATIONS.northwind.id
  const db = dbWithOrganization(client, () => organization_id)
  const { id } = await insert(db, projects.projects, { name, description: 'Made a moment ago.' })
  // All at once, as the service writes them.
  const rows = tasks.map((task) => ({ title: task.name, project_id: id, organization_id }))
  const { error } = await client.schema('projects').from('tasks').insert(rows)
  if (error) throw new Error('The tasks could not be written.', { cause: error })
  await insert(db, platform.orvek_action_ledger, {
    key: `project-${id}`,
    conversation_id: conversationId,
    kind: 'action',
    type: 'create_project_with_tasks',
    message: `Created the project “${name}”.`,
    receipt: { status: 'applied', resource_kind: 'project', resource_ids: [id] },
  })
}

function ProposedProject() {
  const [name] = useState(() => `Warehouse move of ${new Date().toLocaleTimeString()}`)
  const tasks = [{ name: 'Measure the beams' }, { name: 'Order shelves' }]
  const proposal = JSON.stringify({
    __kind: 'directive_v1_action_create_project_with_tasks',
    items: [{ name, start_date: '2026-03-02', tasks }],
  })
  return (
    <>
      <Button onClick={() => createProject(name, tasks)}>Approve the project</Button>
      <DirectiveTier content={proposal} conversationId={conversationId} />
    </>
  )
}

export default function AgentsOnPlatform() {
  const { host } = useSwitches()
  if (host !== 'kinds') return <p className="text-callout">Choose the host “The application’s”, which signs Ada in.</p>
  return (
    <>
      <Example title="An agent’s reply under the comment that it answers" className="flex-col items-stretch">
        <DirectiveTier content={REPLY} conversationId={conversationId} />
      </Example>
      <Example
        title="A proposed project"
        note="Approve it: within a minute its card is ready."
        className="flex-col items-start"
      >
        <ProposedProject />
      </Example>
    </>
  )
}
