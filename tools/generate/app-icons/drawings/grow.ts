/*
 * Holds the drawings of the `grow` family, which `compileIcons` reads through `DRAWINGS`. Most are
 * a filled body with a hole or a dot as the node; `analytics` and `seo` are strokes. Where strokes
 * would be too thin a base for the bold look, `analytics` brings a second drawing, and that one
 * then decides its normal fit.
 */
import { circ, rr, traced } from '../shapes'
import { cut, dot, fill, hole, line, type SourceIcon } from '../source'

/**
 * Reaches from 2.3 to 21.7, as 12 less and plus 9.7. The equator in `website` is written out to
 * match, from 2.3 with a length of 19.4, and the meridians start at y 2.3. A new radius needs
 * these numbers changed in both sizes: the normal one fills the globe and cuts them out, the small
 * one draws everything as lines.
 */
const GLOBE = circ(12, 12, 9.7)

/**
 * The bold bars of `analytics` share a foot at y 21: 14.5 + 6.5, 9 + 12 and 3 + 18. A bar made
 * taller must start higher by as much. Its dot stands over the middle of the first bar, at 3 + 4.2
 * / 2 = 5.1. In `store` one wheel is a dot and the other the node, so their height and size have
 * to be kept equal by hand.
 */
export const GROW: readonly SourceIcon[] = [
  {
    id: 'marketing',
    label: 'Marketing',
    color: '#4F8F09',
    parts: [fill(traced('megaphone', 0)), line('M7.3 14l1.7 6.3')],
    node: hole(16.3, 10, 1.9),
  },
  {
    id: 'crm',
    label: 'CRM',
    color: '#0D9B59',
    parts: [fill('M2.5 21v-1a6 6 0 0 1 6-6h2.6a6 6 0 0 1 6 6v1z'), line('M19.3 6.5v5', 'M16.8 9h5')],
    node: dot(9.8, 7, 4.2),
    line: { parts: ['M3 21v-1a6 6 0 0 1 6-6h2a6 6 0 0 1 6 6v1M19 6v6M16 9h6', circ(10, 6.5, 2.8)], node: [10, 6.5] },
  },
  {
    id: 'website',
    label: 'Website',
    color: '#089670',
    parts: [fill(GLOBE), cut('M2.3 12h19.4', 'M12 2.3a13.5 13.5 0 0 0 0 19.4 13.5 13.5 0 0 0 0-19.4z')],
    node: hole(12, 12, 1.8),
    small: {
      parts: [line(GLOBE, 'M2.3 12h19.4', 'M12 2.3a13 13 0 0 0 0 19.4 13 13 0 0 0 0-19.4z')],
      node: dot(12, 12, 1.2),
    },
  },
  {
    id: 'podcasts',
    label: 'Podcasts',
    color: '#289536',
    parts: [fill(rr(8.5, 2.5, 7, 12, 3.5)), line('M4.8 11a7.2 7.2 0 0 0 14.4 0', 'M12 18.2v3.3')],
    node: hole(12, 6.3, 1.4),
    line: { node: [12, 6.5, 1] },
  },
  {
    id: 'analytics',
    label: 'Analytics',
    color: '#199A4F',
    parts: [line('M5 21v-6', 'M12 21V9', 'M19 21V3')],
    node: dot(5, 9.5, 2),
    bold: {
      parts: [fill(rr(3, 14.5, 4.2, 6.5, 1.2), rr(9.9, 9, 4.2, 12, 1.2), rr(16.8, 3, 4.2, 18, 1.2))],
      node: dot(5.1, 9.8, 2.2),
    },
  },
  {
    id: 'launches',
    label: 'Launches',
    color: '#418F19',
    parts: [
      fill(
        'M9 12a22 22 0 0 1 2-3.95A12.88 12.88 0 0 1 22 2c0 2.72-.78 7.5-6 11a22.4 22.4 0 0 1-4 2z',
        'M6.5 11.5H3.3c.5-2.5 2-4.3 5.2-4z',
        'M12.5 17.5v3.2c2.5-.5 4.3-2 4-5.2z',
        traced('rocket', 1),
      ),
    ],
    node: hole(16, 8, 1.8),
    line: { parts: [traced('rocket')], node: [16.2, 7.8, 1.3] },
  },
  {
    id: 'seo',
    label: 'Search Ranking',
    color: '#086946',
    parts: [line('M2.5 18l6-6.5 4 4L19 8')],
    node: dot(19.7, 7.2, 2.6),
  },
  {
    id: 'social',
    label: 'Social',
    color: '#24A34A',
    parts: [fill(traced('heart'))],
    node: hole(16.3, 9.5, 1.8),
  },
  {
    id: 'store',
    label: 'Store',
    color: '#0A9E7E',
    parts: [fill('M5.5 6.5h16l-1.7 7.4a2 2 0 0 1-2 1.6H9a2 2 0 0 1-2-1.6z'), line('M2.5 3.5h2.4l1.3 4')],
    dots: [dot(9, 19.5, 1.9)],
    node: dot(17.7, 19.5, 1.9),
  },
  {
    id: 'offers',
    label: 'Offers',
    color: '#368F28',
    parts: [fill(traced('tag', 0))],
    node: hole(7.7, 7.7, 2),
  },
  {
    id: 'reviews',
    label: 'Reviews',
    color: '#52980B',
    parts: [fill(traced('star'))],
    node: hole(12, 12.3, 1.8),
  },
  {
    id: 'events',
    label: 'Events',
    color: '#0D6938',
    parts: [fill(traced('ticket', 0)), cut('M15.3 5v2.3', 'M15.3 11.2v1.6', 'M15.3 16.7V19')],
    node: hole(9.7, 12, 1.8),
  },
  {
    id: 'leads',
    label: 'Leads',
    color: '#16A273',
    parts: [fill('M3.5 3h17v2l-6.2 6.5V15H9.7v-3.5L3.5 5z')],
    node: dot(12, 19.7, 2.2),
  },
]
