/** Accents for tests, which reveal colors with too little contrast. The last five are the brand's colors. */
export const EXTREME_ACCENTS = ['#000000', '#ffffff', '#ffff00', '#852f95', '#60a2d6', '#87be58', '#e8a545', '#da576e']
