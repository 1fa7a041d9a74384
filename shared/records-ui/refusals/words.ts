/*
 * Holds the fixed title and remedy for each code of a records error. They are what a person reads
 * when the error itself brings nothing fit to show: the title then also serves as the sentence,
 * and the remedy gives way to an example or a usable hint.
 */
import type { RecordCode } from '@quendal/records'

interface RefusalWords {
  /**
   * Written without an end mark, because a full stop is added when the title stands in as the
   * sentence: "That already exists" becomes "That already exists."
   */
  readonly title: string
  /**
   * May be empty, as for `timed_out`; then nothing follows the sentence.
   */
  readonly remedy: string
}

/**
 * The `Record` type makes the compiler ask for an entry whenever `RecordCode` gains a member. A
 * code that arrives at run time without one falls back to `UNKNOWN_REFUSAL`.
 */
export const REFUSAL_WORDS: Readonly<Record<RecordCode, RefusalWords>> = {
  stale_write: {
    title: 'Someone else wrote first',
    remedy: 'Look at what they wrote. Keep theirs, or try again and yours goes on top.',
  },
  door: {
    title: 'You do not have access to this',
    remedy: 'Ask somebody who administers this to share it with you at the level you need.',
  },
  door_absent: {
    title: 'That is not built yet',
    remedy: 'There is nothing to do here yet. It is on our list, not yours.',
  },
  refused_by_rule: {
    title: 'That value was not accepted',
    remedy: 'Change the value so it passes, then try again.',
  },
  invalid_argument: {
    title: 'That was not accepted',
    remedy: 'Change what you entered, then try again.',
  },
  not_found: {
    title: 'Not there any more',
    remedy: 'It may have been archived. Go back to the list and open it again from there.',
  },
  missing_reference: {
    title: 'That points at something that is not there',
    remedy: 'Pick something that is still there.',
  },
  already_exists: {
    title: 'That already exists',
    remedy: 'Use a different name.',
  },
  not_supported: {
    title: 'That cannot be done here',
    remedy: 'There is another way to do this — ask, and we will point you at it.',
  },
  store_limit: {
    title: 'This has got as big as it can',
    remedy: 'Split it up, or ask us to raise the ceiling for your organization.',
  },
  store_not_served: {
    title: "This isn't available right now",
    remedy: 'Nothing was changed. Try again in a few minutes.',
  },
  unreachable: {
    title: 'We could not reach your data',
    remedy: 'Nothing was changed. Check your connection and open this again.',
  },
  needs_approval: {
    title: "This is waiting on someone's approval",
    remedy: 'Nothing was changed yet. The people who can approve it have been asked.',
  },
  stale_read: {
    title: 'Your view of this is a moment behind',
    remedy: 'Open this again in a moment and it will be up to date.',
  },
  timed_out: {
    title: 'That took too long to answer',
    remedy: '',
  },
  internal: {
    title: 'Something went wrong at our end',
    remedy: 'Nothing you did caused this. Try again, and tell us if it keeps happening.',
  },
}

/**
 * For a code that has no entry. An error without any code is read as `internal` instead. It
 * borrows that entry's remedy, so it must stand below the table.
 */
export const UNKNOWN_REFUSAL: RefusalWords = { title: 'That was refused', remedy: REFUSAL_WORDS.internal.remedy }
