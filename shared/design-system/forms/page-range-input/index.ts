export { PageRangeInput, type PageRangeInputProps } from './page-range-input'
export { formatPageRanges, type PageRangeIssue, type PageRangeParse, parsePageRanges, spansOf } from './page-ranges'
