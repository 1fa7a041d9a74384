/** A talk of Ada's with an agent, which answered Ben's comment on a project of Northwind's. */
export const DEMO_CONVERSATION = {
  id: 'c0de0000-0000-4000-8000-000000000c01',
  comment: {
    handle: 'shelf-heights',
    body: 'Do the new shelves fit under the beams? The old ones did not.',
    reply: 'They do: the beams leave **2.9 m**, and the new shelves are 2.4 m high.',
  },
} as const
