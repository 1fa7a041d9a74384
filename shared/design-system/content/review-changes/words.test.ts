/*
 * Pins down the wording of changes and the rule for when a change may be committed. The cases feed
 * small hand-made groups, items and previews to the functions and compare whole phrases, so a
 * change of wording has to be made here too. Groups come from one small builder, and nothing is
 * shared or altered between tests.
 */
import { pluralNoun } from '@quendal/kit/format'
import { expect, test } from 'vitest'
import { acceptSuggestions, type ChangeGroup, type ChangePreview, canCommitChanges } from './preview'
import { accessLines, countPhrase, groupLabel, itemTitle, mergeGroups } from './words'

const group = (noun: string, count: number, more?: Partial<ChangeGroup>): ChangeGroup => ({
  action: 'change',
  noun,
  count,
  ...more,
})

// The plural falls on the head noun, as in "sizes of file", and words that are plural already stay
// as they are.
test.for([
  ['size of file', 'sizes of file'],
  ['note', 'notes'],
  ['notes', 'notes'],
  ['analysis', 'analyses'],
  ['status', 'statuses'],
  ['class', 'classes'],
  ['category', 'categories'],
  ['day', 'days'],
  ['mail box', 'mail boxes'],
  ['shared data', 'shared data'],
])('%s: %s', ([one = '', many]) => expect(pluralNoun(one)).toBe(many))

// Each group is compared with itself alone, so no kind is added. The estimates stand on both sides
// of the rounding limit: 12,345 becomes 12,000, while 999 is kept.
test.for([
  [group('Folder', 1), '1 folder'],
  [group('Category', 3), '3 categories'],
  [group('Person', 2, { noun_plural: 'People' }), '2 people'],
  [group('Category', 12_345, { count_is_estimate: true }), 'About 12,000 categories'],
  [group('Folder', 999, { count_is_estimate: true }), 'About 999 folders'],
] as const)('%j: %s', ([one, phrase]) => expect(countPhrase(one, [one])).toBe(phrase))

test('things of one name say what they are', () => {
  // Both nouns are "File", but the second group's label is also "File", so only the first gets a
  // kind in brackets.
  const groups = [group('File', 2, { table: 'public.chat_files' }), group('File', 1, { type: 'file' })]
  expect(groups.map((each) => groupLabel(each, groups))).toEqual(['File (chat files)', 'File'])
  expect(countPhrase(groups[0] as ChangeGroup, groups)).toBe('2 files (chat files)')

  // The space before the second "Notes" shows that titles are trimmed before they are compared.
  // The last two have no title and fall back on the table, then on nothing.
  const items = [
    { id: '1', title: 'Notes', type: 'doc' },
    { id: '2', title: ' Notes', type: 'task' },
    { id: '3', title: 'Plan', type: 'doc' },
    { id: '4', table: 'public.kanban_cards' },
    { id: '5' },
  ]
  // The empty string for "doc" makes the label fall back to the type itself, "Doc".
  const typeNoun = (type: string) => (type === 'task' ? 'To-do' : '')
  expect(items.map((item) => itemTitle(item, items, typeNoun))).toEqual([
    'Doc: Notes',
    'To-do: Notes',
    'Plan',
    'Untitled kanban cards',
    'Untitled',
  ])
})

test('a move names each kind of thing once', () => {
  const sample = (...titles: string[]) => titles.map((title) => ({ id: title, title }))
  // The first and last noun become the same words, so 3 and 4 add up to 7 and the estimate carries
  // over. The untitled sample is dropped, and "f" falls beyond the limit of five.
  const groups = [
    group('public.note_items', 3, { sample: sample('a', '', 'b', 'c') }),
    group('kg  nodes', 1),
    group('Note items', 4, { count_is_estimate: true, sample: sample('d', 'e', 'f') }),
  ]
  expect(mergeGroups(groups)).toMatchObject([
    { noun: 'Note items', count: 7, count_is_estimate: true, sample: sample('a', 'b', 'c', 'd', 'e') },
    { noun: 'Knowledge graph nodes', count: 1 },
  ])
})

test('who opens it is told line by line', () => {
  expect(
    accessLines({
      from: { several: true },
      to: { name: 'Northwind' },
      roots: 2,
      lose: { count: 4, at_least: true },
      gain: { admins: 1, members: 3, member_level: 'edit_content' },
      stays: {
        people: 1,
        organizations: [{ name: 'Harbor' }, {}],
        organizations_count: 4,
        published: 'link',
        container_links: 1,
      },
    }),
  ).toEqual([
    'at least 4 people in several organizations will no longer open these',
    '1 admin of Northwind will have full access',
    '3 members of Northwind can edit the content',
    'Stays shared with 1 person',
    'Stays shared with Harbor',
    'Stays shared with an organization',
    'And 2 more organizations',
    'Still open to anyone with the link',
    'Still linked to 1 item in several organizations',
  ])
  // "constructor" is a name that plain objects inherit; it must not be found as a level, so the
  // line ends in "open".
  expect(accessLines({ gain: { members: 1, member_level: 'constructor' }, stays: { published: 'public' } })).toEqual([
    '1 member of the new organization can open',
    'Still public on the web',
  ])
})

test('a change is made once every question has an answer, and never when it is refused', () => {
  const question = { kind: 'keep', prompt: 'Keep it?', options: [] }
  // Question "b" has no suggestion, so accepting the suggestions fills in "a" alone.
  const preview: ChangePreview = {
    verb: 'delete',
    roots: [],
    questions: [
      { ...question, id: 'a', suggested: 'yes' },
      { ...question, id: 'b' },
    ],
  }
  const answers = acceptSuggestions(preview, { b: '' })
  expect(answers).toEqual({ a: 'yes', b: '' })
  // An empty string counts as no answer, while "skip" counts as one.
  expect([canCommitChanges(preview, answers), canCommitChanges(preview, { ...answers, b: 'skip' })]).toEqual([
    false,
    true,
  ])
  // The refusing warning outweighs a full set of answers.
  const refused = { ...preview, warnings: [{ kind: 'locked', severity: 'refuse' }] }
  expect(canCommitChanges(refused, { a: 'yes', b: 'skip' })).toBe(false)
})
