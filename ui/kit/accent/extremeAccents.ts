/** For tests: accents at which a colour that isn't fitted to its ground fails. The last five are the brand's. */
export const EXTREME_ACCENTS = ['#000000', '#ffffff', '#ffff00', '#852f95', '#60a2d6', '#87be58', '#e8a545', '#da576e']
