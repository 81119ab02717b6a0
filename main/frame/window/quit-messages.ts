const STANDARD_MESSAGE =
  'If you have any downloads in progress they will be paused. Do you want to exit anyway?'

/** Shown only in builds that enable them. */
export const easterEggQuitMessages: readonly string[] = [
  'Leaving already? The progress bar was just getting to know you.',
  'Press "Quit" and somewhere a download sheds a single byte.',
  'The build was going to finish any minute. Probably.',
  'Go on, press "Quit". We will tell the testers it was the cat.',
  'Every "Quit" makes a producer move a milestone.',
  'Your downloads voted. They would like you to stay.',
  'Is it the weather? We can make the window brighter.',
  'You could "Quit". You could also become a legend.',
  'Half a game is still a game, as nobody ever said.',
  'The other launchers never let you leave this easily.',
  'If you "Quit" now, who will watch the percentages?',
  'Fine. But the last checksum will remember this.',
  'One more minute? That is what you say to the boss fight, too.',
]

/** `random` is at least 0 and less than 1. Because of the rounding, the first and the last joke are the rarest. */
export function chooseQuitMessage(hasEasterEgg: boolean, random: number): string {
  const joke = easterEggQuitMessages[Math.round(random * (easterEggQuitMessages.length - 1))]
  return hasEasterEgg && joke ? joke : STANDARD_MESSAGE
}
