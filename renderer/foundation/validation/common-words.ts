/** Words that passwords are made of, roughly the most common first. */
export const commonWords = `
  password qwerty admin welcome letmein monkey dragon iloveyou login master sunshine princess football
  secret shadow michael superman batman jordan baseball hello freedom whatever trustno killer pokemon
  starwars computer charlie summer winter spring autumn pepper ginger hunter ranger soccer hockey jennifer
  andrew joshua daniel thomas robert matthew jessica ashley nicole michelle amanda hannah george harley
  maggie buster tigger cookie cheese banana orange purple yellow silver golden diamond flower butterfly
  chocolate internet samsung google facebook apple microsoft windows linux android test testing tester
  guest root user default changeme temp access private system server manager service support office
  company business money dollar bitcoin crypto love lover loveyou angel heaven jesus christ god faith hope
  peace family mother father brother sister baby daddy mommy friend friends forever always never
  game gamer games gaming player play studio build builds hub kelvo nimbrel tarvex corvane unreal unity
  engine mario zelda sonic minecraft fortnite roblox warcraft starcraft diablo halo doom quake xbox
  playstation nintendo steam epic
  january february march april may june july august september october november december
  monday tuesday wednesday thursday friday saturday sunday morning night today tomorrow
  london paris berlin tokyo york chicago boston texas florida california canada america england germany
  france india china japan russia brazil indonesia jakarta singapore australia
  liverpool chelsea arsenal barcelona madrid juventus lakers yankees eagles steelers cowboys
  alex alexander anna anthony barbara ben benjamin brandon brian carlos chris christian christopher david
  diana edward elizabeth emily emma eric frank gabriel henry isabella jack jackson jacob james jason john
  johnny joseph julia justin karen kevin laura lauren lisa lucas maria marie mark martin mary max mia
  nathan nicholas oliver olivia patrick paul peter rachel rebecca richard ryan sam samantha samuel sara
  sarah scott sophia sophie stephanie steven taylor tyler victoria vincent william
  tiger lion eagle falcon phoenix wolf bear panther cat kitty dog puppy horse bird fish dolphin snake spider
  turtle rabbit elephant unicorn
  red blue green black white pink brown gray
  music guitar piano rock metal star stars moon sun sky earth fire water ocean river mountain snow rain
  thunder storm lightning magic wizard ninja pirate knight warrior soldier hacker matrix merlin gandalf
  frodo potter harry hogwarts vader skywalker yoda spock spiderman ironman joker avengers
  coffee pizza burger chicken cherry strawberry lemon peach sugar honey candy beer whiskey vodka
  house home garden school college student teacher doctor nurse police driver racing ferrari porsche
  mercedes toyota honda yamaha suzuki mustang corvette camaro
  happy lucky crazy sweet beautiful sexy cool super mega ultra power strong fast new old big little
  first last one two three four five six seven eight nine ten hundred thousand million
  january1 abc123 a1b2c3 pass word key lock door open close stop start go time life world people
  correct horse battery staple qwe asd zxc
`
  .trim()
  .split(/\s+/)
