import { createIcon15 } from './create-icon-15'

/** Two columns of four dots; the published set has only three. */
export const DragHandleDotsIcon15 = /* @__PURE__ */ createIcon15(
  'M3.5 1.5a1 1 0 1 0 2 0a1 1 0 1 0-2 0zM3.5 5.5a1 1 0 1 0 2 0a1 1 0 1 0-2 0zM3.5 9.5a1 1 0 1 0 2 0a1 1 0 1 0-2 0zM3.5 13.5a1 1 0 1 0 2 0a1 1 0 1 0-2 0zM9.5 1.5a1 1 0 1 0 2 0a1 1 0 1 0-2 0zM9.5 5.5a1 1 0 1 0 2 0a1 1 0 1 0-2 0zM9.5 9.5a1 1 0 1 0 2 0a1 1 0 1 0-2 0zM9.5 13.5a1 1 0 1 0 2 0a1 1 0 1 0-2 0z',
)
