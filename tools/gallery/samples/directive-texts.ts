const directive = (slug: string, ...items: object[]) => JSON.stringify({ __kind: `directive_v1_${slug}`, items })

const FIVE_TASKS = ['Order barcode labels', 'Measure the beams', 'Move the cold storage', '', 'Print the plan'].map(
  (title, index) => ({ title, status: 'in_progress', due_date: `2026-03-0${index + 1}`, description: 'For the move.' }),
)

/** Changes that an agent proposes. */
export const CHANGES = {
  'Five new records': directive('create_task', ...FIVE_TASKS),
  'A change, and one that changes nothing': directive(
    'update_task',
    { id: 'task-1', title: 'Order barcode labels', due_date: '2026-03-09' },
    { id: 'task-2', status: 'done', due_date: null },
  ),
  'Nothing to change': directive('update_task', { id: 'task-1', status: 'in_progress' }),
  'A deletion': directive('delete_task', { id: 'task-2' }),
  'An action with a long text': directive('action_send_mail', { subject: 'x'.repeat(500), to: 'Ben' }),
  'No items': directive('create_task'),
}

const [WHOLE = ''] = Object.values(CHANGES)

export const BROKEN: Readonly<Record<string, { content: string; streaming?: boolean }>> = {
  'Still being written': { content: WHOLE.slice(0, 90), streaming: true },
  'Cut off': { content: WHOLE.slice(0, 90), streaming: false },
  'No directive': { content: '{"__kind":"cooking_recipe","title":"Caldo verde"}' },
  'A malformed name': { content: '{"__kind":"directive_v1_publish","items":[]}' },
  'Without a view of its own': { content: directive('view_report', { title: 'Sales' }, { title: 'Stock' }) },
}

export const REFERENCES = {
  'Things in a line': directive(
    'reference_task',
    { id: '1', label: 'Order barcode labels' },
    { id: 'loading', label: 'Measure the beams' },
    { id: 'archived', label: 'Last year’s move' },
    { id: 'missing', label: 'Somebody else’s task' },
    { id: '2', label: 'y'.repeat(500) },
  ),
  'Web addresses': directive(
    'reference_url',
    { label: 'Shelf heights', url: 'https://example.org/shelves' },
    { label: 'No address', url: 'javascript:alert(1)' },
  ),
  'Agents as cards': directive(
    'reference_agent',
    { id: '1', label: 'Warehouse assistant' },
    { id: 'loading', label: 'Label printer' },
    { id: 'archived', label: 'Old planner' },
    { id: 'missing', label: 'Somebody else’s agent' },
  ),
}

export const NOTES = {
  'A context that was shortened': directive('action_context_groom', {}, {}, {}),
  'A proposed project': directive('action_create_project_with_tasks', {
    name: 'Warehouse move',
    slug: 'warehouse-move',
    description: 'From the old hall to the new one, without closing the shop.',
    start_date: '2026-03-02',
    end_date: '2026-04-30',
    tasks: [{ name: 'Measure the beams', subtasks: [{ name: 'Hall A' }] }, { name: 'Order **shelves**' }],
  }),
}

export const RECEIPTS = ['applied', 'already_applied', 'proposed', 'failed', 'blocked', 'pending'].map((outcome) => ({
  directive: 'directive_v1_create_task',
  outcome,
  message: `Create three tasks in the project “Warehouse move” (${outcome}).`,
}))
