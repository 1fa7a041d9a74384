import { circ } from '../shapes'
import { dot, fill, hole, line, type SourceIcon } from '../source'

// Without a tile these stand inside the ring, so they keep to the middle of the grid and to few lines.

export const SOLUTIONS: readonly SourceIcon[] = [
  {
    id: 'solutions',
    label: 'Solutions',
    color: '#DC2626',
    parts: [line(circ(12, 12, 4.3), 'M12 5.5v2.2', 'M12 16.3v2.2', 'M5.5 12h2.2', 'M16.3 12h2.2')],
    node: dot(12, 12, 2),
    line: { parts: ['M12 5v2M12 17v2M5 12h2M17 12h2'], node: [12, 12] },
  },
  {
    id: 'healthcare',
    label: 'Healthcare',
    color: '#0C95D4',
    parts: [line('M12 7v10', 'M7 12h10')],
    node: dot(12, 12, 2),
    bold: { parts: [fill('M9.9 6.3h4.2v3.6h3.6v4.2h-3.6v3.6H9.9v-3.6H6.3V9.9h3.6z')], node: hole(12, 12, 1.2) },
    line: { node: [12, 12] },
  },
  {
    id: 'legal',
    label: 'Legal',
    color: '#2D69EB',
    parts: [line('M7.5 10L12 7l4.5 3', 'M8.3 13v3', 'M15.7 13v3')],
    node: dot(12, 14, 1.5),
    bold: {
      parts: [fill('M12 6l5.8 3.4v.7H6.2v-.7z'), line('M8 12.2v3', 'M12 12.2v3', 'M16 12.2v3', 'M6.5 17.4h11')],
      node: hole(12, 8.5, 1.2),
    },
    line: { parts: ['M7 9.5l5-3.2 5 3.2M8 16.7h8'], node: [12, 12] },
  },
  {
    id: 'hospitality',
    label: 'Hospitality',
    color: '#BF27D3',
    parts: [line('M7 15.5a5 5 0 0 1 10 0z')],
    node: dot(12, 7.5, 1.4),
    bold: { parts: [fill('M6.8 14.5a5.2 5.2 0 0 1 10.4 0z'), line('M6.2 16.8h11.6')], node: dot(12, 7.6, 1.2) },
    line: { parts: ['M7 16a5 5 0 0 1 10 0z'], node: [12, 7] },
  },
  {
    id: 'real-estate',
    label: 'Real Estate',
    color: '#7C3BED',
    parts: [line('M7.5 16.5v-6L12 6.8l4.5 3.7v6z')],
    node: dot(12, 12.7, 1.5),
    bold: { parts: [fill('M12 8.7l4.2 3.6v5.2H7.8v-5.2z'), line('M6 11.2l6-5.1 6 5.1')], node: hole(12, 14, 1.4) },
    line: { parts: ['M7.3 16v-5.3L12 6.7l4.7 4V16'], node: [12, 14] },
  },
  {
    id: 'agriculture',
    label: 'Agriculture',
    color: '#149443',
    parts: [line('M12 17.5v-3c0-2.5-2-4-5-4 0 2.5 2 4 5 4', 'M12 14.5c0-2.5 2-4 5-4 0 2.5-2 4-5 4')],
    node: dot(12, 7.3, 1.5),
    bold: {
      parts: [
        fill('M11.6 15c0-3-2-4.7-5.4-4.7 0 3 2 4.7 5.4 4.7z', 'M12.4 15c0-3 2-4.7 5.4-4.7 0 3-2 4.7-5.4 4.7z'),
        line('M12 14.5v3.3'),
      ],
      node: dot(12, 7.7, 1.9),
    },
    line: { parts: ['M12 18c0-3-2-5-5.5-5M12 18c0-3 2-5 5.5-5'], node: [12, 8.5] },
  },
]
