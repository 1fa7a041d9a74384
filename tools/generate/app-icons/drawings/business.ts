/*
 * Holds the drawings of the `business` family as plain data, which `compileIcons` reads through
 * `DRAWINGS`. An entry has its main parts and node, and where needed a simpler drawing for small
 * sizes and one in lines. A `line` with only a node, as in `invoices`, keeps the main path.
 */
import { circ, rr, traced } from '../shapes'
import { cut, dot, fill, hole, line, type SourceIcon } from '../source'

/**
 * A half circle on two short sides: its radius of 4.7 spans 9.4, from x 7.3 to 16.7, so the middle
 * is 12.
 */
const SHOULDERS = 'M7.3 20v-2.3a4.7 4.7 0 0 1 9.4 0V20z'
/**
 * Mirror images about x 12: 1.3 and 22.7, 5.3 and 18.7, 4.7 and 19.3 each add up to 24. Change
 * both together, or the group leans. The inner edges stay 2.6 clear of `SHOULDERS`.
 */
const SIDES = ['M1.3 19v-1a4 4 0 0 1 4-4 8 8 0 0 0-.6 3.7V19z', 'M22.7 19v-1a4 4 0 0 0-4-4 8 8 0 0 1 .6 3.7V19z']
/**
 * Both sizes of `hr` share this body; only the cuts and the hole differ.
 */
const BADGE = rr(2, 4.5, 20, 15, 3)

export const BUSINESS: readonly SourceIcon[] = [
  {
    id: 'hub',
    label: 'Hub',
    color: '#079077',
    parts: [fill(traced('house', 1)), cut('M11 14.5V21', 'M13 14.5V21')],
    node: hole(12, 14.5, 2.05),
  },
  {
    id: 'organizations',
    label: 'Organizations & Teams',
    color: '#04686B',
    parts: [fill(SHOULDERS, ...SIDES)],
    dots: [dot(4.7, 9.7, 2.4), dot(19.3, 9.7, 2.4)],
    node: dot(12, 7.3, 3.6),
    small: {
      parts: [fill(SHOULDERS, ...SIDES)],
      dots: [dot(4.3, 9.5, 2.5), dot(12, 7, 3.7), dot(19.7, 9.5, 2.5)],
      node: dot(12, 17, 1.2),
    },
    line: {
      parts: [
        'M7 20v-2a5 5 0 0 1 10 0v2M2 19v-1a4 4 0 0 1 2.5-3.7M22 19v-1a4 4 0 0 0-2.5-3.7',
        circ(12, 7, 2.5),
        circ(4.5, 9.5, 1.2),
        circ(19.5, 9.5, 1.2),
      ],
      dots: [
        [4.5, 9.5],
        [19.5, 9.5],
        [12, 18],
      ],
      node: [12, 7],
    },
  },
  {
    id: 'hr',
    label: 'People & HR',
    color: '#068E85',
    parts: [fill(BADGE), cut('M15 10h3.5', 'M15 14.3h3.5', 'M5.8 15.8c1.2-1.7 4.4-1.7 5.6 0')],
    node: hole(8.6, 10, 2),
    small: { parts: [fill(BADGE), cut('M14.5 9.5h4', 'M14.5 14.5h4')], node: hole(8, 12, 2.8) },
  },
  {
    id: 'finance',
    label: 'Finance',
    color: '#0B7A67',
    parts: [fill(rr(2.5, 7.5, 19, 13, 3)), line('M5 7.7l10.5-3.9a1.5 1.5 0 0 1 2 1.4v2.3')],
    node: hole(16.5, 14, 1.9),
  },
  {
    id: 'invoices',
    label: 'Invoices',
    color: '#098E90',
    parts: [
      fill('M5 4a1.5 1.5 0 0 1 1.5-1.5h11A1.5 1.5 0 0 1 19 4v17.5l-3.5-2-3.5 2-3.5-2-3.5 2z'),
      cut('M9 7.3h6', 'M9 11.3h3'),
    ],
    node: hole(14.5, 15.2, 1.4),
    line: { node: [15, 15, 1] },
  },
  {
    id: 'logistics',
    label: 'Logistics',
    color: '#0B675C',
    parts: [fill(rr(2, 4, 12, 10.5, 2), 'M16.5 7.5H19l3 3.7v3.3h-5.5z')],
    dots: [dot(6.5, 18.5, 2.2)],
    node: dot(17.7, 18.5, 2.2),
    line: { parts: [traced('truck')], node: [7, 18] },
  },
  {
    id: 'reports',
    label: 'Reports',
    color: '#048681',
    parts: [fill('M10.5 4.7a8.4 8.4 0 1 0 8.8 8.8h-8.8z', 'M14 2.5a8 8 0 0 1 7.5 7.5H14z')],
    node: hole(7.3, 16, 1.4),
  },
]
