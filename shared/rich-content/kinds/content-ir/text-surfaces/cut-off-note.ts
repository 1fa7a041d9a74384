/** What stands below an answer that ended at its greatest length. It lies alone because every run loads it. */
export const CUT_OFF_NOTE = 'Cut off at its length limit'
