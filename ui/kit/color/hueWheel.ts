/** Gradient stops of all hues, from left to right. */
export const HUE_WHEEL =
  'to right, #ff0000 0%, #ffff00 17%, #00ff00 33%, #00ffff 50%, #0000ff 67%, #ff00ff 83%, #ff0000 100%'
