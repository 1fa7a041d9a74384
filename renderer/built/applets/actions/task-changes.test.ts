/*
 * Checks which record decides the organization of a task action, and what the handler does with it
 * inside a `catalogueRunner`. The first test feeds names and inputs to `taskChangeScope` alone.
 * The second uses a fake port and a spied runner to see the organization and key of each change,
 * and a fake server that answers for names the handler doesn't take.
 */
import { expect, test, vi } from 'vitest'
import { catalogueRunner } from './catalogue-runner'
import { type TaskChangesPort, taskChangeScope, taskChangesHandler } from './task-changes'

// Rows list only what differs from a scope of two nulls. In the last one the id is a number, which
// counts as no id.
test.for<[string, object, object]>([
  ['record.restore', { id: '1', noun: 'project' }, { projectId: '1' }],
  ['record.restore', { id: '1' }, { taskId: '1' }],
  ['project.update', { id: '1' }, { projectId: '1' }],
  ['project.add_section', { project_id: '1', id: '2' }, { projectId: '1' }],
  ['project.create', { id: '1' }, {}],
  ['task.create', { parent_task_id: '1', project_id: '2', id: '3' }, { taskId: '1', projectId: '2' }],
  ['task.update', { id: '1' }, { taskId: '1' }],
  ['project_section.delete', { id: '1' }, { child: { table: 'project_section', id: '1' } }],
  ['project_section.delete', { id: '1', project_id: '2' }, { projectId: '2' }],
  ['project_update.delete', { id: '1' }, {}],
  ['task_checklist_item.update', { id: '1' }, { child: { table: 'task_checklist_item', id: '1' } }],
  ['run.undo', { id: 1 }, {}],
])('%s of %j', ([action, input, scope]) => {
  expect(taskChangeScope(action, input)).toEqual({ taskId: null, projectId: null, ...scope })
})

test('a task is changed in its own organization, each time under another key', async () => {
  const run = vi.fn(async (_action: string, _organization: string, _input: object, _key: string) => ({
    row: { id: '9' },
  }))
  const port: TaskChangesPort = {
    // Only a scope with a task finds an organization here, so the creation without a parent falls
    // back to `northwind`.
    recordOrganization: async ({ taskId }) => (taskId ? 'harbor' : null),
    organization: async () => 'northwind',
    changes: () => ({ run }),
  }
  const server = { run: vi.fn(async () => ({ status: 'applied', message: 'By the server', receipts: [] }) as const) }
  const runner = catalogueRunner(() => [taskChangesHandler(port)], server)
  const change = (name: string, input: object) => runner.run({ name, input, by: 'person' })
  const answers = await Promise.all([change('task.create', { parent_task_id: '1' }), change('task.create', {})])
  expect(answers).toMatchObject([{ status: 'applied', output: { id: '9' } }, { status: 'applied' }])
  expect(run.mock.calls.map(([, organization]) => organization)).toEqual(['harbor', 'northwind'])
  // Neither change brought a key, so the handler had to make two different ones.
  expect(new Set(run.mock.calls.map(([, , , key]) => key)).size).toBe(2)
  expect(await change('message.send', {})).toMatchObject({ message: 'By the server' })
})
