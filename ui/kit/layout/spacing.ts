/** Gaps and paddings: 0.25, 0.5, 1, 1.5 and 2 rem. */
export type Spacing = 'xSmall' | 'small' | 'medium' | 'large' | 'xLarge'
