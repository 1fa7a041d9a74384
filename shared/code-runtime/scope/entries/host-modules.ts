/*
 * Registers the modules that mostly come from the page, each with its path, description and way of
 * being named. Being listed is what lets a page supply a module: `provideScopeEntries` throws for
 * a path that the registry lacks. What is listed but not supplied is reported as `missing` by
 * `scopeEntryState`. Names under `provides` let code bring a module along without an import, and
 * `demandedScopeEntries` joins them into one pattern. They go in unescaped, so they have to be
 * plain identifiers.
 */
import { named, type ScopeEntry, spread } from './entry'

const ofHost = spread('host')

/**
 * The one name serves twice: as the name of the whole module and as the word whose use demands it.
 * For example, `XLSX.read(data)` without an import matches `XLSX` before the dot and yields the
 * path `xlsx`. In the same way `_.map(rows)` yields `lodash`, but `row_.map(rows)` does not,
 * because the pattern refuses a word character in front of the name. By default
 * `demandedScopeEntries` drops a name that the source declares itself; `prepareScope` passes no
 * declared names and so loads the module anyway.
 */
const whole = (path: string, namespaceName: string, description: string): ScopeEntry => ({
  path,
  strategy: 'namespace',
  owner: 'host',
  namespaceName,
  provides: [namespaceName],
  description,
})

/** Modules of the application that a page supplies where it has them, and outside libraries. */
export const HOST_ENTRIES: readonly ScopeEntry[] = [
  named('host')(
    '@/applets',
    ['DataPage', 'Applet'],
    'A page built on a table, and an applet inside another. The older path of `@quendal/applets/react`.',
  ),
  ofHost(
    '@quendal/applets/react',
    'The hooks and parts of applets: useRows, useJob, useValue, useAction, Kind, Pages, navigate and more.',
  ),
  ofHost('@quendal/calendar', 'Reckoning with days, and rules for what recurs.'),
  ofHost('@quendal/calendar/grid', 'The grid of a day, a week or a month.'),
  ofHost('@quendal/calendar/tasks', 'Task cards, the task form and task lists. The page saves what they change.'),
  ofHost('@quendal/kit/format', 'Formats for numbers, money, percentages and texts.'),
  ofHost('@quendal/kit/format-time', 'Formats for dates and times, also relative ones and ranges.'),
  ofHost('@quendal/design-system/data-table', 'A table over given rows that sorts and selects them.'),
  ofHost('@quendal/design-system/lite-table', 'A light table for small lists.'),
  ofHost('@quendal/media/viewers/pdf', 'The PDF viewers.'),
  ofHost('@quendal/records/forms', 'Form documents, their flows and typed answers, without a screen.'),
  ofHost('@quendal/diff/react', 'Shows what differs between two texts: side by side, in line or marked.'),
  ofHost('@quendal/data/tasks/one-task', "Creates and updates tasks through the application's own task host."),
  ofHost('@quendal/rich-content/display/blocks/chart/ChartBlock', 'A bar, line or pie chart of given data.'),
  ofHost('@quendal/rich-content/artifacts/blocks/tasks/TasksBlock', 'A checklist from the task lines of a text.'),
  ofHost('@quendal/detail/react', 'Reads the record that a page shows in detail.'),
  ofHost('@quendal/print/pdf', 'Prints a drawn element, or saves it as PDF.'),
  ofHost('@quendal/office/pdf', 'The workspace for PDF files.'),
  ofHost('@quendal/file-actions/home', "The person's recent files, templates, and ways to begin a new one."),
  ofHost('@quendal/records', "The record store's vocabulary and small functions."),
  ofHost(
    '@quendal/records-ui',
    'Parts that show the viewer their records: RecordPickerBody, RecordAddressPick, RelationFieldPick and ChartBlock.',
  ),
  ofHost(
    '@quendal/records-ui/pickers',
    "TableChooser, which picks one of the tables of the app's organization that the viewer may open.",
  ),
  ofHost('@quendal/agents-ui/catalog/picker', 'The agent picker.'),
  ofHost('@quendal/agents-ui/mandates/invoke/SimpleBoxForm', 'The form for what a job is given.'),
  spread('package')('recharts', 'Charts.', {
    provides: [
      'ResponsiveContainer',
      'LineChart',
      'BarChart',
      'AreaChart',
      'PieChart',
      'RadarChart',
      'ScatterChart',
      'ComposedChart',
      'RadialBarChart',
    ],
  }),
  ofHost('framer-motion', 'The older name of `motion/react`.'),
  ofHost('motion/react', 'Animations.', { provides: ['motion', 'AnimatePresence', 'useAnimate', 'useInView'] }),
  ofHost('react-katex', 'Typeset formulas.', { provides: ['BlockMath', 'InlineMath'] }),
  named('host')('react-pdf', ['Document', 'Page', 'Outline'], 'Draws the pages of a PDF file.', {
    provides: ['Document', 'Page', 'Outline'],
  }),
  whole('xlsx', 'XLSX', 'Reads and writes spreadsheet files.'),
  ofHost('@react-three/fiber', 'Draws in three dimensions.', {
    provides: ['Canvas', 'useFrame', 'useThree', 'useLoader'],
  }),
  whole('three', 'THREE', 'What the drawing in three dimensions is made of.'),
  whole('date-fns', 'dateFns', 'Functions for dates.'),
  whole('lodash', '_', 'Functions for lists, records and texts.'),
]
