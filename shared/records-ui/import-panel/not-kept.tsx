const WHY = {
  progress: "The browser refused to keep this import's progress; after a reload it cannot say where it stopped.",
  choice: 'The browser refused to keep this choice; the notice comes back on the next open.',
}

/** Says that the browser refused to keep something, which will be gone after a reload. */
export const ImportNotKept = ({ what = 'progress' }: { what?: keyof typeof WHY }) => (
  <span data-import-not-kept="" title={WHY[what]} className="text-footnote text-warning-ink">
    Not kept
  </span>
)
