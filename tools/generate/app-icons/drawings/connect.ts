/*
 * Holds the drawings of the `connect` family, which `compileIcons` reads through `DRAWINGS`. None
 * of them has a small or bold drawing, so each is measured once, from its main parts. Those
 * without a `line` get their line row from `placingOf`.
 */
import { circ, rr, traced } from '../shapes'
import { cut, dot, fill, hole, line, type SourceIcon } from '../source'

/**
 * A node often sits where strokes meet, so the two move together. In `mail` the fold starts at
 * 2.5, 7.3 and goes 9.5 right and 6 down, to 12, 13.3, and the hole is at 12, 13.2. The line
 * drawing has its own node, as its path is another one.
 */
export const CONNECT: readonly SourceIcon[] = [
  {
    id: 'messages',
    label: 'Messages',
    color: '#F74870',
    parts: [
      fill('M5 3h9a2.5 2.5 0 0 1 2.5 2.5v6A2.5 2.5 0 0 1 14 14H7l-4.5 3.5v-12A2.5 2.5 0 0 1 5 3z'),
      line('M20.3 9a2 2 0 0 1 1 1.7V21l-4-3H11a2 2 0 0 1-1.3-.5'),
    ],
    node: hole(9.5, 8.5, 2),
  },
  {
    id: 'meet',
    label: 'Meet',
    color: '#E93541',
    parts: [fill(rr(2, 5.5, 13.5, 13, 3), 'M18 10.3l4-2.8v9l-4-2.8z')],
    node: hole(8.75, 12, 2.2),
    line: { parts: [traced('video')], node: [9, 12] },
  },
  {
    id: 'mail',
    label: 'Mail',
    color: '#EC4B3C',
    parts: [fill(rr(2.5, 4.5, 19, 15, 3)), cut('M2.5 7.3l9.5 6 9.5-6')],
    node: hole(12, 13.2, 2),
    line: { parts: [traced('mail')], node: [12, 13] },
  },
  {
    id: 'calls',
    label: 'Calls',
    color: '#DA1B54',
    parts: [fill(traced('phone'))],
    node: dot(17.5, 6.5, 2.2),
  },
  {
    id: 'contacts',
    label: 'Contacts',
    color: '#EF4861',
    parts: [fill(rr(4, 2.5, 16, 19, 3)), cut('M8 17.3c.6-1.8 2-2.6 4-2.6s3.4.8 4 2.6')],
    node: hole(12, 9.2, 2.5),
  },
  {
    id: 'community',
    label: 'Community',
    color: '#DC2E28',
    parts: [line('M16 8v5a2.75 2.75 0 0 0 5.5 0v-1a9.5 9.5 0 1 0-3.8 7.6', circ(12, 12, 4))],
    node: dot(12, 12, 1.2),
  },
  {
    id: 'broadcasts',
    label: 'Broadcasts',
    color: '#ED316F',
    parts: [fill(traced('send', 0)), cut('M14.5 9.5l-5.2 5.2')],
    node: dot(4.5, 19.5, 1.8),
  },
  {
    id: 'support',
    label: 'Support',
    color: '#DE2147',
    parts: [
      line('M4.5 13v-2.5a7.5 7.5 0 0 1 15 0v6a4 4 0 0 1-4 4H13'),
      fill(rr(2.5, 10.5, 5, 6.5, 2), rr(16.5, 10.5, 5, 6.5, 2)),
    ],
    node: dot(12.3, 20.3, 2),
  },
]
