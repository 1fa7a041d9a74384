/*
 * Checks reading and walking together: written trees go through the parser, and walks over the
 * result are compared as whole values. The timestamps are passed in as 1 and 2 where histories are
 * compared, since the current time would make them differ.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { expect, test } from 'vitest'
import { decisionTreeStats, parseDecisionTree } from './decision-tree-data'
import { answerQuestion, goBack, readWalkState, startOver, walkEntries, walkOf } from './walk'

/**
 * Holds several edge cases at once: a node with both question and action, a priority that isn't
 * known, and a time written as a number.
 */
const TREE = {
  title: 'Sail today?',
  root: {
    question: 'Is there a gale warning?',
    yes: { question: 'Is it over by noon?', action: 'Ask again at noon', no: { action: 'Stay in', priority: 'high' } },
    no: { action: 'Sail', priority: 'urgent', estimatedTime: 30 },
  },
}

/**
 * Throws on an unreadable tree, so the tests get a tree without having to check for `undefined`.
 */
function read(value: unknown) {
  const tree = parseDecisionTree(value)
  if (!tree) throw new Error('It could not be read.')
  return tree
}

test('a tree is read from its text, its value, and from what was read before', () => {
  const tree = read(`\`\`\`json\n${JSON.stringify(TREE)}\n\`\`\``)
  expect(tree.root).toMatchObject({
    id: 'root',
    type: 'question',
    yes: { type: 'question', no: { id: 'root-yes-no', type: 'action', priority: 'high' } },
    no: { type: 'action', estimatedTime: '30' },
  })
  expect(tree.root.no).not.toHaveProperty('priority')
  // Reading a tree that was already read must change nothing, neither its ids nor its texts.
  expect([read(TREE), read(tree)]).toEqual([tree, tree])
  // Four nodes: the root, "yes", "yes-no" and "no". The "yes" node counts as question and as
  // action, which makes 2 and 3. The id "gone" isn't in the tree, so only one node is completed.
  expect(decisionTreeStats(tree.root, new Set(['root-no', 'gone']))).toEqual({
    totalNodes: 4,
    questionNodes: 2,
    actionNodes: 3,
    completedPaths: 1,
  })
})

test('an answer may lead to a text alone', () => {
  const { root } = read({ title: 'A', root: { question: 'B?', yes: 'Sail', no: ' ' } })
  expect(root).toEqual({
    ...{ id: 'root', type: 'question', question: 'B?' },
    yes: { id: 'root-yes', type: 'action', action: 'Sail' },
  })
})

test('a question may have other ways out than yes and no', () => {
  // Its `text` becomes the question, because the node has ways out.
  const far = { text: 'Is there a train?', yes: 'Take it', no: { outcome: 'Think again' }, id: 'far' }
  // Four ways to write an option: with a text behind it, with the id of another node, with its
  // details beside the label, and with both details and a node.
  const options = [
    { label: 'Under 5 km', next: 'Walk' },
    { text: 'Further', next: 'far' },
    { option: 'Never', why: 'Rain' },
    { answer: 'At night', note: 'After ten', next: { result: 'Call a taxi' } },
  ]
  const tree = read({
    title: 'A',
    root: 'top',
    nodes: [{ id: 'top', question: 'How far?', options, source: 'Ada' }, far],
  })
  expect(tree.root).toMatchObject({
    question: 'How far?',
    description: 'Source: Ada',
    options: [
      { choice: 'option-1', label: 'Under 5 km', node: { type: 'action', action: 'Walk' } },
      {
        label: 'Further',
        node: { question: 'Is there a train?', yes: { action: 'Take it' }, no: { action: 'Think again' } },
      },
      { label: 'Never', node: { description: 'Why: Rain' } },
      { label: 'At night · Note: After ten', node: { action: 'Call a taxi' } },
    ],
  })
  expect(read(tree)).toEqual(tree)
  // "Further" stands second, so it is answered by "option-2"; the history keeps the label for
  // display.
  const walk = answerQuestion(startOver(tree.root), 'option-2', 1)
  expect(walkEntries(walk)).toMatchObject({ currentNodeId: 'root-option-2', history: [{ answer: 'Further' }] })
  expect(walkOf(tree.root, readWalkState(walkEntries(walk) as never))).toEqual(walk)
  expect(goBack(tree.root, walk)).toEqual(startOver(tree.root))
})

test('answers in other words, and a list that leads back into itself', () => {
  expect(
    read({ title: 'A', root: { question: 'B?', sí: { action: 'C' }, quizás: { action: 'D' } } }).root,
  ).toMatchObject({
    options: [{ label: 'sí' }, { label: 'quizás' }],
  })
  // With neither title nor root, the default title and the first node are used. Node "a" appears
  // once more under "yes" and ends there.
  const again = read({ nodes: [{ id: 'a', question: 'B?', yes: 'a', no: 'Stop' }] })
  expect([again.title, again.root.yes?.question, again.root.yes?.yes]).toEqual(['Decision tree', 'B?', undefined])
})

test.for([
  ['no root', '{"title": "A", "root": ""}'],
  ['another language', `\`\`\`JSON\n${JSON.stringify(TREE)}\n\`\`\``],
  ['no JSON', '{"title": "A"'],
])('%s is no tree', ([, source]) => {
  // Has to listen before the parser runs, since each of these sources logs one error.
  const heard = heardConsole()
  expect(parseDecisionTree(source)).toBeUndefined()
  expect(heard.error).toEqual(['Error parsing decision tree JSON:'])
})

test('a walk goes on, back and from the start, and is found again', () => {
  const { root } = read(TREE)
  const first = startOver(root)
  const second = answerQuestion(answerQuestion(first, 'yes', 1), 'no', 2)
  expect(walkEntries(second)).toEqual({
    currentNodeId: 'root-yes-no',
    history: [
      { nodeId: 'root', choice: 'yes', question: 'Is there a gale warning?', timestamp: 1 },
      { nodeId: 'root-yes', choice: 'no', question: 'Is it over by noon?', timestamp: 2 },
    ],
  })
  // The last node has no "yes", so the very same walk comes back, not a copy.
  expect(answerQuestion(second, 'yes')).toBe(second)
  const { currentNode, walkHistory } = goBack(root, second)
  expect([currentNode.id, walkHistory.length]).toEqual(['root-yes', 1])
  // Three steps back after two answers: the one too many stays at the start.
  expect(goBack(root, goBack(root, goBack(root, second)))).toEqual(first)

  // Goes through JSON as stored state would, to show that nothing in a walk is lost on the way.
  const stored = JSON.parse(JSON.stringify(walkEntries(second)))
  expect(walkOf(root, readWalkState(stored))).toEqual(second)
  expect(walkOf(root, readWalkState({ currentNodeId: 'gone', history: 'none' }))).toEqual(first)
})
