/** How lists and groups are dragged. A finger holds on first: moving at once, it scrolls. */
export const SORTING = { animation: 150, delay: 300, delayOnTouchOnly: true, clone: <T>(entry: T) => entry }
