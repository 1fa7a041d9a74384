import { type DemoKind, listOf, schemaOf, TEXT } from './kind'

const ITEM_SCHEMA = schemaOf('checklist_item', { title: TEXT, checked: { type: 'boolean' } }, ['title'])

export const CHECKLIST_ITEM: DemoKind = {
  kind: 'checklist_item',
  label: 'Checklist item',
  metadata: { family: 'tasks', loading_component: 'list', presentation: { full_screen: false } },
  schema: ITEM_SCHEMA,
  sample: { __kind: 'checklist_item', title: 'Air the rooms', checked: false },
}

export const TASK_LIST: DemoKind = {
  kind: 'task_list',
  label: 'Task list',
  metadata: { family: 'tasks', loading_component: 'list', presentation: { full_screen: true } },
  schema: schemaOf('task_list', { title: TEXT, items: listOf(ITEM_SCHEMA) }, ['items']),
  sample: {
    __kind: 'task_list',
    title: 'Before they come',
    items: [CHECKLIST_ITEM.sample, { __kind: 'checklist_item', title: 'Fill the fridge', checked: true }],
  },
}
