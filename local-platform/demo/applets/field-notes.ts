import { DEMO_APPS } from '../apps'
import type { DemoApplet } from './applet'

export const fieldNotes: DemoApplet = {
  slug: DEMO_APPS.fieldNotes.id,
  name: DEMO_APPS.fieldNotes.name,
  entry: 'page.html',
  sources: [
    {
      alias: 'notes',
      // Made with the first note.
      new_table: {
        name: 'Field notes',
        label_singular: 'Note',
        title_field: 'place',
        fields: [
          { key: 'place', label: 'Place', type: 'text', required: true },
          { key: 'visited_on', label: 'Visited on', type: 'date' },
          { key: 'sold', label: 'Boxes sold', type: 'number' },
          { key: 'text', label: 'Note', type: 'long_text' },
        ],
      },
    },
  ],
  mandates: [{ alias: 'summary', key: 'notes.summary' }],
}
