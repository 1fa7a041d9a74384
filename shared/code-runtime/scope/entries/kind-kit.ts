/*
 * Turns a short table of parts into registry entries that the page has to supply, one import path
 * for each part.
 */
import { named } from './entry'

/**
 * Given explicitly because `KindLocale` is just the last piece of a path here, not an export.
 */
const LOCALE = ['useKindLocale', 'businessWhenText', 'businessDateTimeText', 'businessClockText']

/**
 * Without a third item the part exports its own name alone. A given list replaces that default, so
 * `StreamingSkeleton` and `TagList` repeat their names in theirs.
 */
const PARTS: readonly (readonly [name: string, description: string, exports?: readonly string[]])[] = [
  ['SortableList', 'A list whose rows are put in order by dragging.'],
  ['KindPanelGrid', 'A grid of panels.'],
  ['KindPanel', 'A panel with a title.'],
  ['KindHeaderBar', 'The bar on top of a kind, with its title and actions.'],
  ['KindActionButton', "A button that runs one of the kind's actions."],
  ['KindImage', 'An image with its own frame, actions and failure.'],
  ['KindFile', 'A file with its name, size and actions.'],
  ['KindVideo', 'A video player.'],
  ['KindAudio', 'An audio player.'],
  ['KindEmbed', 'A page of another site.'],
  ['KindLocale', "The reader's language and time zone, and business times in words.", LOCALE],
  [
    'StreamingSkeleton',
    'Stand-ins for values that are still arriving.',
    ['StreamingSkeleton', 'useStreamingValue', 'streamList', 'streamText'],
  ],
  ['TagList', 'Keywords as chips.', ['KeywordChip', 'TagList']],
]

const ofHost = named('host')

/** The pieces that the components of kinds are made of. */
export const KIND_KIT_ENTRIES = PARTS.map(([name, description, exports = [name]]) =>
  ofHost(`@/components/kind-kit/${name}`, exports, description),
)
