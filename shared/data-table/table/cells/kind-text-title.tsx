import { summaryTitleOf } from '@quendal/content-ir/text-surfaces/summary-title'

const LONGEST = 200

/** What a text that holds an answer's data is about. */
export const KindTextTitle = ({ text }: { text: string }) => <>{summaryTitleOf(text, LONGEST)}</>
