/*
 * Holds the drawings of the `create` family, which `compileIcons` reads through `DRAWINGS`. The
 * shapes above the list are bodies that would be long to read in place or that two drawings of one
 * icon share. Parts, dots and nodes are all in the same coordinates, so a shifted body needs its
 * cuts and holes shifted too.
 */
import { rr, traced } from '../shapes'
import { cut, dot, fill, hole, line, type SourceIcon } from '../source'

/**
 * The straight run from 14, 2.5 to 19.5, 8 is the cut-off corner of the sheet; the other three
 * corners are arcs of radius 2.5.
 */
const PAGE = 'M7 2.5h7L19.5 8v11a2.5 2.5 0 0 1-2.5 2.5H7A2.5 2.5 0 0 1 4.5 19V5A2.5 2.5 0 0 1 7 2.5z'
/**
 * Closed, so that `data` can draw it as an outline and fill it in bold. Its sides run from y 6 to
 * 18, and the curves reach 3.4 beyond, to 2.6 and 21.4. The outline adds the front rim of the lid,
 * which starts and ends at y 6 as well.
 */
const DRUM = 'M4 6c0-1.9 3.6-3.4 8-3.4s8 1.5 8 3.4v12c0 1.9-3.6 3.4-8 3.4s-8-1.5-8-3.4z'
/**
 * The body of `forms` in both sizes. Its top is at y 4, below the separate stroke at 2.8.
 */
const CLIPBOARD = rr(4.5, 4, 15, 17.5, 2.5)

/**
 * The empty `dots` in the small drawing of `forms` matter: left out, the dot of the main drawing
 * would count in the small fit. In `data` the lower cut of the bold drawing sinks from 13 by 2.4
 * to 15.4, just where its hole is centred.
 */
export const CREATE: readonly SourceIcon[] = [
  {
    id: 'docs',
    label: 'Docs',
    color: '#0682A8',
    parts: [fill(PAGE), cut('M8.5 13h7', 'M8.5 17.2h4.5')],
    node: hole(9.5, 8, 1.8),
    line: { parts: [traced('file'), 'M8 18h8'], node: [10, 12.5] },
  },
  {
    id: 'sheets',
    label: 'Sheets',
    color: '#0D84D3',
    parts: [fill(rr(3, 3, 18, 18, 3)), cut('M3 9.3h18', 'M3 15.3h18', 'M9.5 9.3V21')],
    node: hole(6.5, 5.7, 1.2),
    small: { parts: [fill(rr(3, 3, 18, 18, 3)), cut('M3 9.5h18', 'M9.5 3v18')], node: hole(15.7, 15.7, 2) },
    line: { parts: [rr(3, 3, 18, 18, 2), 'M3 9h18M9 3v18'], node: [15, 15] },
  },
  {
    id: 'data',
    label: 'Data',
    color: '#00759C',
    darkInk: false,
    parts: [line(DRUM, 'M4 6c0 1.9 3.6 3.4 8 3.4s8-1.5 8-3.4')],
    node: dot(12, 15.3, 2),
    bold: {
      parts: [fill(DRUM), cut('M4 7c1 1.5 4.2 2.4 8 2.4s7-.9 8-2.4', 'M4 13c1 1.5 4.2 2.4 8 2.4s7-.9 8-2.4')],
      node: hole(12, 15.4, 2),
    },
  },
  {
    id: 'drive',
    label: 'Drive',
    color: '#0A95E6',
    parts: [fill(traced('folder'))],
    node: hole(12, 13, 2.2),
  },
  {
    id: 'forms',
    label: 'Forms',
    color: '#0F8AB3',
    parts: [fill(CLIPBOARD), line('M9.5 2.8h5'), cut('M13 10.5h3', 'M13 16h3')],
    dots: [hole(8.8, 16, 1.4)],
    node: hole(8.8, 10.5, 1.4),
    small: { parts: [fill(CLIPBOARD), line('M9.5 2.8h5'), cut('M8.5 16.5h7')], dots: [], node: hole(12, 10.5, 2.2) },
    line: { parts: [traced('clipboard'), 'M12 11h4M12 16h4'], dots: [[8, 16]], node: [8, 11, 1] },
  },
  {
    id: 'notes',
    label: 'Notes',
    color: '#0B99DA',
    parts: [
      fill('M6 3h12a3 3 0 0 1 3 3v8.5L14.5 21H6a3 3 0 0 1-3-3V6a3 3 0 0 1 3-3z'),
      cut('M21 13.5h-5a2.5 2.5 0 0 0-2.5 2.5v5', 'M12.7 8H17'),
    ],
    node: hole(8, 8, 1.8),
    line: {
      parts: ['M5 3h14a2 2 0 0 1 2 2v10l-6 6H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2zM21 15h-4a2 2 0 0 0-2 2v4'],
      node: [9, 9],
    },
  },
  {
    id: 'slides',
    label: 'Slides',
    color: '#1A76BC',
    parts: [fill(rr(2.5, 3, 19, 13, 2.5)), line('M12 16v2l-4 3', 'M12 18l4 3')],
    node: hole(12, 9.5, 2.2),
    line: { parts: [traced('presentation')], node: [12, 9.5] },
  },
  {
    id: 'diagrams',
    label: 'Diagrams',
    color: '#0789B0',
    parts: [
      line('M12 7v5', 'M6 15.5V14a2 2 0 0 1 2-2h8a2 2 0 0 1 2 2v1.5'),
      fill(rr(2.5, 15.5, 7, 6, 1.8), rr(14.5, 15.5, 7, 6, 1.8)),
    ],
    node: dot(12, 5.4, 3.2),
  },
  {
    id: 'canvas',
    label: 'Canvas',
    color: '#168BDF',
    parts: [fill('M12 2.5l7 9.5-3 5.3H8L5 12z'), cut('M12 2.5V11'), line('M8 21h8')],
    node: hole(12, 12, 2),
  },
  {
    id: 'templates',
    label: 'Templates',
    color: '#1B87B1',
    parts: [fill(rr(3, 3, 18, 6, 2), rr(3, 12.5, 8.5, 8.5, 2)), line('M15.5 13.7h5', 'M15.5 19.8h5')],
    node: hole(7.25, 16.75, 1.8),
  },
  {
    id: 'backups',
    label: 'Backups',
    color: '#0586CC',
    parts: [fill(traced('cloud'))],
    node: hole(10, 12.5, 2.2),
  },
]
