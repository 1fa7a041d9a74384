// A press does what stands under it, and a key acts at once. These are the exceptions, and each has one home:
//
// The second half of a double press reaches nothing that its first half has opened or brought there. What comes under the pointer
//   says so by `useArrival` (use-arrival.ts) or `outdatePresses` (outdated-presses.ts). Where the same button would do its work
//   again, ask `isSecondHalf` (double-press.ts).
// A held key presses once (held-keys.ts).
// A form that is sent again adds once: `addOnce` (add-once.ts).
// Rows that others change wait while somebody drags: `afterDrag`. What a press moves although it is made on something else waits
//   for its end: `afterPress` (after-press.ts).
// A pointer that lies still lights nothing: `isPointerStill` (still-pointer.ts).
// A question whose moment a stranger can choose takes a yes only after a pause: `useCalm` (use-calm.ts).
//
// Pages that are written in HTML get `addOnce` and `pressOnce` (press-once.ts) as text.
//
// Whether somebody has just used this page is known by page-use.ts; the window layer tells of what happens in its frames
// (frame-press-event.ts). `isPressByKey` tells keys that press from those that type (by-key.ts), `pressedAt` when a press was made,
// which a busy page hears late, and times.ts how quick hands and eyes are.
export {}
