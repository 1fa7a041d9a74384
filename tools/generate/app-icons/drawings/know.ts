/*
 * Holds the drawings of the `know` family, which `compileIcons` reads through `DRAWINGS`. Several
 * entries tie numbers in one part to those in another, such as strokes that end in the middle of a
 * dot, and nothing here checks that they still agree after a change.
 */
import { circ, rr, traced } from '../shapes'
import { cut, dot, fill, hole, line, type SourceIcon } from '../source'

/**
 * Symmetrical about x 12: its corners at 5.8, 3.5 and 4.5 answer those at 18.2, 20.5 and 19.5. It
 * meets the middle at y 5 and 19, and the cut in `memory` runs from 4.5 to 19.5, half a unit past
 * both, so that it parts the halves completely.
 */
const BRAIN =
  'M12 5a3.2 3.2 0 0 0-6.2.8A4 4 0 0 0 3.5 11.5a4 4 0 0 0 1 6A4 4 0 0 0 12 19a4 4 0 0 0 7.5-1.5 4 4 0 0 0 1-6 4 4 0 0 0-2.3-5.7A3.2 3.2 0 0 0 12 5z'
/**
 * Shared by both sizes of `transcripts`. The rows cut into it end at x 17.5 in either size.
 */
const CAPTIONS = rr(2.5, 4.5, 19, 15, 3)

/**
 * Each stroke of `knowledge-graph` leaves 12, 12.5 and ends at the centre of a dot: 8 right and
 * 2.6 up gives 20, 9.9. Move the two together. The ellipses in `research` have ends 15.6 apart
 * both ways, about 22.06 in a straight line, so the radius of 11.04 is just over half of that and
 * each arc is nearly half an ellipse.
 */
export const KNOW: readonly SourceIcon[] = [
  {
    id: 'memory',
    label: 'Memory',
    color: '#9749D7',
    parts: [fill(BRAIN), cut('M12 4.5v15', 'M7.3 9.3C7.7 11 9.5 12 12 12s4.3 1 4.7 2.7')],
    node: hole(12, 12, 1.8),
    small: { parts: [fill(BRAIN), cut('M12 4.5v15')], node: hole(12, 12, 2.4) },
  },
  {
    id: 'research',
    label: 'Research',
    color: '#AC2BD4',
    parts: [
      line(
        'M4.2 4.2A11.04 5 45 0 1 19.8 19.8A11.04 5 45 0 1 4.2 4.2z',
        'M19.8 4.2A11.04 5 -45 0 1 4.2 19.8A11.04 5 -45 0 1 19.8 4.2z',
      ),
    ],
    node: dot(12, 12, 2),
  },
  {
    id: 'search',
    label: 'Search',
    color: '#A650E7',
    parts: [line(circ(10.5, 10.5, 7.2), 'M16 16l5 5')],
    node: dot(10.5, 10.5, 2.2),
  },
  {
    id: 'education',
    label: 'Education',
    color: '#A62DB4',
    parts: [
      fill('M12 3.5l10 5.2-10 5.2L2 8.7z', 'M6 13.8l6 3.1 6-3.1v3.5c0 1.7-2.7 3.2-6 3.2s-6-1.5-6-3.2z'),
      line('M21.4 9V14'),
    ],
    node: dot(21.4, 15.3, 1.5),
    line: { parts: [traced('graduation-cap')], node: [22, 16, 1.5] },
  },
  {
    id: 'transcripts',
    label: 'Transcripts',
    color: '#A243D6',
    parts: [fill(CAPTIONS), cut('M11.5 9.7h6', 'M6.7 14.7h5.5', 'M16 14.7h1.5')],
    node: hole(7.3, 9.7, 1.6),
    small: { parts: [fill(CAPTIONS), cut('M13 9.5h4.5', 'M6.5 15h11')], node: hole(7.7, 9.5, 2) },
    line: { node: [7, 9.7, 1.3] },
  },
  {
    id: 'library',
    label: 'Library',
    color: '#832FBC',
    parts: [fill(traced('book-open', 1)), cut('M12 4v17')],
    node: hole(17.3, 8.5, 1.8),
  },
  {
    id: 'knowledge-graph',
    label: 'Knowledge Graph',
    color: '#BF3AD9',
    parts: [line('M12 12.5V4', 'M12 12.5l8-2.6', 'M12 12.5l5 6.9', 'M12 12.5l-5 6.9', 'M12 12.5L4 9.9')],
    dots: [dot(12, 4, 2.3), dot(20, 9.9, 2.3), dot(17, 19.4, 2.3), dot(7, 19.4, 2.3), dot(4, 9.9, 2.3)],
    node: dot(12, 12.5, 3.4),
    line: {
      parts: [circ(12, 5, 2.5), circ(4.5, 18.5, 2.5), circ(19.5, 18.5, 2.5), 'M12 7.5v6l-5.4 3.6M12 13.5l5.4 3.6'],
      node: [12, 13.5],
    },
  },
  {
    id: 'bookmarks',
    label: 'Bookmarks',
    color: '#9B49DF',
    parts: [fill(traced('bookmark'))],
    node: hole(12, 9.5, 2.2),
  },
  {
    id: 'flashcards',
    label: 'Flashcards',
    color: '#C038C7',
    parts: [fill(rr(2.5, 8, 15, 12.5, 2.5)), line('M7 4.2h11a3.3 3.3 0 0 1 3.3 3.3V16')],
    node: hole(10, 14.25, 2.2),
  },
  {
    id: 'news',
    label: 'News',
    color: '#A82CDD',
    parts: [line('M4.5 11a8.5 8.5 0 0 1 8.5 8.5', 'M4.5 4A15.5 15.5 0 0 1 20 19.5')],
    node: dot(5.8, 18.2, 2.4),
  },
  {
    id: 'quizzes',
    label: 'Quizzes',
    color: '#BC51D6',
    parts: [fill(circ(12, 12, 9.7)), cut('M9 9.3a3 3 0 1 1 4.3 2.7c-.8.4-1.3.7-1.3 1.4')],
    node: hole(12, 17.2, 1.3),
    line: { node: [12, 17, 1] },
  },
]
