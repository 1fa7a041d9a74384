/*
 * Holds the drawings of the `plan` family, which `compileIcons` reads through `DRAWINGS`. The main
 * drawing is what an icon falls back on: a `bold` one replaces it in the normal fit, a `small` one
 * adds a second fit, and a `line` one gives the line row its own path and node.
 */
import { circ, rr, traced } from '../shapes'
import { cut, dot, fill, hole, line, type SourceIcon } from '../source'

/**
 * Finished parts rather than a path, as `pages` uses body and cuts alike in both sizes. The first
 * cut runs the full width, from 2.5 to 21.5, and parts off the strip from y 3.5 to 10 in which the
 * two dots lie at 6.5. The second is level with the node, at 15.7.
 */
const WINDOW = [fill(rr(2.5, 3.5, 19, 17, 3)), cut('M2.5 10h19', 'M12.5 15.7h5')]

/**
 * The small drawing of `pages` drops the dots with an empty list and names no node, so its fit is
 * measured with the main node and its stored row has a gap in that place. The bold drawing of
 * `tasks` is another picture, a disc with a tick: from 7.3, 12.5 the tick goes to 10.5, 15.7 and
 * ends at 16.5, 9.2, exactly where the hole is. In `dashboards` the needle likewise starts at the
 * centre of the hole, 12, 14.5.
 */
export const PLAN: readonly SourceIcon[] = [
  {
    id: 'planner',
    label: 'Planner',
    color: '#EC5C0C',
    parts: [fill(rr(5, 2.5, 15, 19, 2.5)), cut('M9.3 2.5v19'), line('M3 8h2', 'M3 16h2')],
    node: hole(15, 8, 1.9),
    line: { parts: [rr(4, 2, 16, 20, 2), 'M2 7h4M2 12h4M2 17h4'], node: [13.5, 8.5] },
  },
  {
    id: 'calendar',
    label: 'Calendar',
    color: '#F15D22',
    parts: [fill(rr(3, 5, 18, 16, 3)), cut('M3 10.3h18'), line('M8 2.8V6', 'M16 2.8V6')],
    node: hole(15.7, 16, 2),
    line: { parts: [traced('calendar')], node: [15.5, 15.5] },
  },
  {
    id: 'tasks',
    label: 'Tasks',
    color: '#E47207',
    parts: [line('M3 7l2.2 2.2L9.5 4.5', 'M13.5 7H21', 'M13.5 17H21')],
    node: dot(6, 17, 2.2),
    bold: { parts: [fill(circ(12, 12, 9.7)), cut('M7.3 12.5l3.2 3.2 6-6.5')], node: hole(16.5, 9.2, 1.2) },
  },
  {
    id: 'projects',
    label: 'Projects',
    color: '#CE581C',
    parts: [fill(rr(2.5, 7, 19, 13.5, 3)), line('M8.5 7V5.5a2 2 0 0 1 2-2h3a2 2 0 0 1 2 2V7'), cut('M2.5 13h19')],
    node: hole(12, 13, 2.2),
  },
  {
    id: 'boards',
    label: 'Boards',
    color: '#F56C0A',
    parts: [fill(rr(3, 3, 18, 18, 3.5)), cut('M7.5 7.5v6', 'M12 7.5v3', 'M16.5 7.5v9')],
    node: hole(12, 15, 1.3),
    line: { node: [12, 14.5, 1] },
  },
  {
    id: 'dashboards',
    label: 'Dashboards',
    color: '#C86D07',
    parts: [fill('M4.2 19.5a9.8 9.8 0 1 1 15.6 0z'), cut('M12 14.5l4.2-5.3')],
    node: hole(12, 14.5, 2.2),
    line: { parts: [traced('gauge')], node: [12, 14] },
  },
  {
    id: 'pages',
    label: 'Pages',
    color: '#AD5702',
    parts: WINDOW,
    dots: [hole(6.2, 6.5, 1), hole(9.4, 6.5, 1)],
    node: hole(7.5, 15.7, 1.9),
    small: { parts: WINDOW, dots: [] },
    line: { parts: [rr(2, 4, 20, 16, 2), 'M2 9h20M13 14.5h5'], node: [7.5, 14.5] },
  },
  {
    id: 'goals',
    label: 'Goals',
    color: '#E95C20',
    parts: [line(circ(12, 12, 9.5), circ(12, 12, 5.3))],
    node: dot(12, 12, 2),
  },
  {
    id: 'time-tracking',
    label: 'Time Tracking',
    color: '#CB6E0B',
    parts: [fill(circ(12, 13.7, 8)), line('M9.5 2.5h5', 'M18 7.5l1.5-1.5'), cut('M12 13.7V9')],
    node: hole(12, 14, 1.9),
    line: { parts: [traced('timer')], node: [12, 14] },
  },
  {
    id: 'reminders',
    label: 'Reminders',
    color: '#F36716',
    parts: [
      fill(
        'M12 2.5a6.2 6.2 0 0 1 6.2 6.2c0 4.2 1.2 5.4 2.3 6.7a.9.9 0 0 1-.7 1.4H4.2a.9.9 0 0 1-.7-1.4c1.1-1.3 2.3-2.5 2.3-6.7A6.2 6.2 0 0 1 12 2.5z',
      ),
    ],
    node: dot(12, 20.5, 2),
    line: { parts: [traced('bell')], node: [12, 10] },
  },
  {
    id: 'ideas',
    label: 'Ideas',
    color: '#DC7B04',
    parts: [fill('M9 17c0-3-3.7-3.8-3.7-8a6.7 6.7 0 0 1 13.4 0c0 4.2-3.7 5-3.7 8z'), line('M9.8 20.7h4.4')],
    node: hole(12, 9, 2),
    line: { parts: [traced('lightbulb')], node: [12, 8] },
  },
  {
    id: 'approvals',
    label: 'Approvals',
    color: '#B84F1E',
    parts: [fill('M10 8v4.5H6.5a3 3 0 0 0-3 3V17h17v-1.5a3 3 0 0 0-3-3H14V8z'), line('M5 20.7h14')],
    node: dot(12, 6, 3.8),
    line: {
      parts: ['M10 7v6H6a2 2 0 0 0-2 2v2h16v-2a2 2 0 0 0-2-2h-4V7M5 21h14', circ(12, 5.3, 2.7)],
      node: [12, 5.3],
    },
  },
]
