/*
 * One voyage in three periods as the JSON content of a `timeline` block, with events that differ
 * in how they write dates and name their fields.
 */
import type { ArtifactSample } from '../sample'

/**
 * An `id` is unique only within its period, as 1 and 2 occur in both of the first two. Dates come
 * as ISO, as `March 3, 2026`, as `4/18/2026` and as the vague `spring 2026`. The last event has no
 * `id` and uses `mission`, `when` and `details` where the others have `title`, `date` and
 * `description`.
 */
const VOYAGE = {
  title: 'The voyage to Valparaíso',
  description:
    'From the first plank to the last rope, with every day on which somebody has to be at the quay. Who is late waits for the next tide, which is **twelve and a half hours** later.',
  periods: [
    {
      period: 'Phase 1: The ship',
      events: [
        { id: 1, title: 'Lay the keel', date: '2026-01-12', status: 'completed', category: 'Yard' },
        {
          id: 2,
          title: 'Caulk the hull with [oakum](https://example.com/oakum)',
          date: 'March 3, 2026',
          status: 'in-progress',
          category: 'Yard',
          description: 'Two rows of it between all planks *below* the water line.',
        },
        {
          id: 3,
          title: 'Step the masts',
          date: 'spring 2026',
          status: 'pending',
          category: 'Rigging and everything aloft',
        },
      ],
    },
    {
      period: 'Phase 2: The crew',
      events: [
        { id: 1, title: 'Sign on a cook', date: '4/18/2026', category: 'Crew' },
        { id: 2, title: 'علّم الطاقم العقد', date: '2026-04-20', category: 'Crew' },
      ],
    },
    {
      period: 'Phase 3: The sea',
      events: [{ mission: 'Sail', when: '1 May 2026', details: 'With the morning tide.' }],
    },
  ],
}

const timeline: ArtifactSample = { title: 'Timeline', type: 'timeline', content: JSON.stringify(VOYAGE, null, 2) }

export default timeline
