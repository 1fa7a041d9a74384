import { expect, test } from 'vitest'
import { commentThreadsOf } from './comments'
import { type AnchorRow, type EdgeRow, type NoteRow, privateNotesOf, recordLinksOf } from './notes-and-links'

test('replies stand in their threads, and orphans nowhere', () => {
  const rows = [
    { id: 'a', body: ' A ', created_by: 'me', resolved_at: null, version: 2 },
    { id: 'b', body: 'B', created_by_tier: 'system', suggested_text: '', anchor: { start: 3 }, resolved_at: null },
    { id: 'c', parent_id: 'a', body: 'C', created_by_tier: 'agent', resolved_at: null },
    { id: 'd', parent_id: 'gone', body: 'D', resolved_at: null },
    { body: 'no id', resolved_at: null },
    null,
  ]
  const { items, collaborationDoors } = commentThreadsOf(rows, 'me')
  expect(collaborationDoors).toBe(true)
  expect(items).toMatchObject([
    {
      key: 'comment:a',
      kind: 'comment',
      body: 'A',
      mine: true,
      version: 2,
      author: { name: 'Someone' },
      replies: [{ id: 'c', mine: false, author: { name: 'Agent', agent: { id: null, name: 'Agent' } } }],
    },
    { key: 'comment:b', kind: 'suggestion', suggestedText: '', anchor: { start: 3 }, author: { name: 'System' } },
  ])
  expect(commentThreadsOf([{ id: 'a' }], null).collaborationDoors).toBe(false)
  expect(commentThreadsOf([], null)).toEqual({ items: [], collaborationDoors: true })
})

const edge = (id: string, fields: Partial<EdgeRow>): EdgeRow => ({
  id,
  source_type: 'document',
  source_id: `note of ${id}`,
  role: 'annotates',
  metadata: null,
  created_at: '2026-01-01',
  ...fields,
})
const note = (id: string, created_by: string): NoteRow => ({
  id: `note of ${id}`,
  body: id,
  created_by,
  created_at: '',
})
const anchors = (rows: Record<string, Partial<AnchorRow>>) =>
  new Map(
    Object.entries(rows).map(([id, row]) => [id, { association_id: id, payload: null, created_by: null, ...row }]),
  )

test('a person sees their own highlights and notes, and not those of others', () => {
  const edges = [
    edge('1', { metadata: { color: 'amber' } }),
    edge('2', {}),
    edge('3', {}),
    edge('4', { role: 'references' }),
  ]
  const places = anchors({ 1: { payload: { anchors: [{ start: 5 }, { start: 'x' }, { start: 9 }] } } })
  const notes = privateNotesOf(edges, places, [note('1', 'me'), note('2', 'me'), note('3', 'other')], 'me')
  expect(notes.map(({ key, kind, color, createdAt }) => [key, kind, color, createdAt])).toEqual([
    ['highlight:1:5', 'highlight', 'amber', '2026-01-01'],
    ['highlight:1:9', 'highlight', 'amber', '2026-01-01'],
    ['highlight:2:doc', 'note', null, '2026-01-01'],
  ])
})

test('a link stands once at each of its places', () => {
  const linked = { role: 'references', source_type: 'task', source_id: 't' }
  const edges = [edge('1', linked), edge('2', { ...linked, source_id: 'u' })]
  const places = anchors({ 1: { payload: [{ start: 1 }, { start: 2 }, { start: 3 }], created_by: 'other' } })
  const links = recordLinksOf(edges, places, new Map([['task', new Map([['t', 'Ship it']])]]), 'me')
  expect(links.map(({ key, link, author }) => [key, link.title, author?.name])).toEqual([
    ['link:1:1', 'Ship it', 'A collaborator'],
    ['link:1:2', 'Ship it', 'A collaborator'],
    ['link:1:3', 'Ship it', 'A collaborator'],
    ['link:2', 'Untitled', undefined],
  ])
})
