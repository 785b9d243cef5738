import type { ClientSide } from '../document/clientSide';
import type { Scene } from '../document/scene';
import type { GeneratedCoach } from '../generateCoach';
import { cardsWithLogin } from '../storeCoach';

/** The open poll has results to show. It stays unanswered for those under whose login it can be tried. */
export function withPollAnswers({ chance, minutesAgo }: Scene, generated: GeneratedCoach): ClientSide {
  const withLogin = new Set(cardsWithLogin(generated).map(({ id }) => id));
  const polls = generated.clientSide.polls.map((poll) =>
    poll.answeredAt || withLogin.has(poll.clientId)
      ? poll
      : {
          ...poll,
          choice: chance.between(0, poll.options.length - 1),
          answeredAt: minutesAgo(chance.between(30, 600)),
        },
  );
  return { ...generated.clientSide, polls };
}
