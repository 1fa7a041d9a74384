import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { expect, test } from 'vitest'
import { appLink, eventually, prepareJourneys } from './testing'

const { ada } = DEMO_PEOPLE
const { platform, newComputer } = await prepareJourneys()

const storedTasks = () =>
  platform.control.sql(
    `select task.title, task.status, project.name as project
    from projects.tasks task left join projects.projects project on project.id = task.project_id
    where task.organization_id = $1 and task.created_by = $2 order by task.created_at`,
    [DEMO_ORGANIZATIONS.northwind.id, ada.id],
  )

test('answers: a packing list is ticked and becomes tasks, and what the agent proposes is applied once', async () => {
  const computer = await newComputer()
  computer.start()
  await computer.signIn(ada)
  const handbook = await computer.openApp('Handbook', ada)
  await handbook.chooseInFileMenu('Open Compiled Version')
  await handbook.shows('Ask how we do things here.')
  // The field comes last, and moves what stands above it.
  await eventually(() => handbook.attributes('placeholder', 'textarea')).toContain('Ask the handbook')
  await handbook.press('Packing list for the fair')

  await handbook.shows('Ask Ben to drive the van')
  await handbook.press('Price tags')
  await handbook.press('Make tasks')
  await handbook.press('Import 4 Tasks')
  const project = 'AI Tasks (Draft)'
  const packed = [
    { title: 'Two crates of olive oil', status: 'inbox', project },
    { title: 'The card reader, charged', status: 'inbox', project },
    { title: 'Price tags', status: 'completed', project },
    { title: 'A tent for the rain', status: 'inbox', project },
  ]
  await eventually(storedTasks).toEqual(packed)

  await handbook.press('Apply')
  await handbook.shows('Applied 1')
  const all = [...packed, { title: 'Ask Ben to drive the van', status: 'inbox', project: null }]
  expect(await storedTasks()).toEqual(all)
  // It leads to the task on the web site.
  await eventually(() => handbook.attributes('href', 'a[title^="Open Ask Ben"]')).toEqual([
    expect.stringMatching(/^https:.*\/tasks\/[0-9a-f-]+$/),
  ])
  // What is pressed last is kept too.
  await handbook.press('The card reader, charged')
  await handbook.close()

  await computer.followLink(appLink('handbook', 'built'))
  await handbook.shows(/Packing list for the fair.*Two crates of olive oil.*Ask Ben to drive the van/s)
  await eventually(() => handbook.attributes('aria-checked', '[role=checkbox][aria-checked=true]')).toHaveLength(2)
  expect(await storedTasks()).toEqual(all)
})
