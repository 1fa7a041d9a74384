/*
 * Runs the package's readers against one shared local platform as signed-in demo people, so that
 * each result depends on what that person may see. The first test goes from a conversation's
 * ledger to a thread link, and from there to the comments. The second inserts projects and tasks
 * over REST and looks them up through a proposal. A sign-in must come before the reads, since it
 * registers the client and the viewer. In the second test the order of inserts matters too: each
 * lookup counts on which projects exist by then.
 */
import { dbOverHost } from '@quendal/data'
import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_CONVERSATION, DEMO_ORGANIZATIONS, DEMO_PEOPLE, type DemoPerson } from '@quendal/local-platform/demo'
import { restClient } from '@quendal/local-platform/testing/clients'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { expect, test } from 'vitest'
import { readCommentThreads } from './annotations'
import { threadLinkOf } from './comment-reply/reply-target'
import { findCreatedProject } from './create-project-with-tasks/find-created-project'
import { readProjectProposal } from './create-project-with-tasks/proposal'
import { annotationsDb, readActionLedger } from './host'

const platform = await sharedPlatform()
const { comment, id: conversationId } = DEMO_CONVERSATION

/**
 * Registers the person's client and id on a fresh host, so a second call in the same test changes
 * who is asking.
 */
async function signIn(person: DemoPerson) {
  freshHost()
  const { client } = await personDb(platform, person)
  registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => person.id } })
}

test('the ledger leads to the reply in its thread, for those who see the record', async () => {
  await signIn(DEMO_PEOPLE.ada)
  const receipts = await readActionLedger(dbOverHost(await annotationsDb()), conversationId)
  // The array must match in length as well, so the conversation has exactly one receipt.
  expect(receipts).toMatchObject([{ directive: 'directive_v1_action_comment_reply', outcome: 'applied' }])
  const link = threadLinkOf(receipts, comment.handle)
  // Kept for both readers: Ada and Cleo ask for the same record, and only the viewer differs.
  const record = { token: link?.entity ?? '', id: link?.id ?? '' }
  expect((await readCommentThreads(record)).items).toMatchObject([
    {
      commentId: link?.rootId,
      body: comment.body,
      author: { name: 'Ben Okafor' },
      mine: false,
      replies: [
        { author: { name: 'Ada Lindqvist' }, mine: true },
        { id: link?.replyId, body: comment.reply, author: { agent: { name: 'Warehouse assistant' } } },
      ],
    },
  ])
  // Someone who may not see the record gets an empty list, not an error.
  await signIn(DEMO_PEOPLE.cleo)
  expect((await readCommentThreads(record)).items).toEqual([])
})

test('a project is found by its name as it is written, and by its tasks', async () => {
  await signIn(DEMO_PEOPLE.ada)
  const { access_token: token } = await platform.control.session(DEMO_PEOPLE.ada)
  const organization_id = DEMO_ORGANIZATIONS.northwind.id
  const make = (name: string, ...titles: string[]) => makeIn(organization_id, name, ...titles)
  // The project goes in first because its tasks need its id. The token is Ada's for both
  // organizations.
  async function makeIn(organization_id: string, name: string, ...titles: string[]): Promise<string> {
    const projects = restClient(platform, 'projects', token)
    const { data } = await projects.from('projects').insert({ name, organization_id }).select('id').single()
    const tasks = titles.map((title) => ({ title, organization_id, project_id: data?.id }))
    if (tasks.length > 0) await projects.from('tasks').insert(tasks)
    return data?.id
  }
  // Goes through the proposal reader, as a real directive would; a proposal that can't be read
  // ends the lookup early.
  const find = async (name: string, tasks: string[] = []) => {
    const proposal = readProjectProposal({ name, tasks: tasks.map((task) => ({ name: task })) })
    return proposal && (await findCreatedProject(proposal))
  }
  const website = await make('Website')
  await make('1000 ways')
  // As patterns, "100% w_ys" would match "1000 ways" and "W*" would match "Website". Both must be
  // taken literally. The third is null because Website has no tasks yet.
  expect([await find('100% w_ys'), await find('W*'), await find('Website', ['Draw it'])]).toEqual([null, null, null])
  expect((await find('WEBSITE'))?.id).toBe(website)

  const next = await make('website', 'Draw it', 'Build it')
  // Case is ignored in task names too, and one of the two tasks is enough to tell this project
  // from the first, which has none.
  const found = await find('Website', ['draw it'])
  expect([found?.id, found?.tasks.map(({ title }) => title).sort()]).toEqual([next, ['Build it', 'Draw it']])
  const starred = await make('W* (new)')
  expect((await find('w* (new)'))?.id).toBe(starred)

  // Ben has no part in Harbor, though this connection shows him its projects, as a seat in one of them would.
  const elsewhere = await makeIn(DEMO_ORGANIZATIONS.harbor.id, 'Website', 'Draw it')
  expect((await find('Website', ['Draw it']))?.id).toBe(elsewhere)
  // Only the viewer changes here. The Harbor project drops out for Ben, and the earlier match is
  // found again.
  registerKindHost({ kindViewer: { actorId: () => DEMO_PEOPLE.ben.id } })
  expect((await find('Website', ['Draw it']))?.id).toBe(next)
})
