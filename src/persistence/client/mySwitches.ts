/** What a client switches for himself. The server keeps it with his card. */
import { toDbId } from '@/core/ids/dbIds';
import { callRpc, callRpcVoid, type RestSession } from '@/core/rest/restRequest';

export interface CardSwitch {
  read(clientId: string, session: RestSession): Promise<boolean>;
  write(clientId: string, on: boolean, session: RestSession): Promise<void>;
}

export const TRAINING_REMINDER = cardSwitch('my_telegram_reminder', 'p_enabled', false);
export const REBOOK_REMINDER = cardSwitch('my_rebook_reminder', 'p_enabled', false);
/** Whether other clients may ask to train together with him. */
export const JOIN_OPEN = cardSwitch('my_join_open', 'p_open', true);

function cardSwitch(procedure: string, valueName: string, withoutAnswer: boolean): CardSwitch {
  return {
    async read(clientId, session) {
      const answer = await callRpc(procedure, { p_client_id: toDbId(clientId) }, session);
      return typeof answer === 'boolean' ? answer : withoutAnswer;
    },
    write: (clientId, on, session) =>
      callRpcVoid(`set_${procedure}`, { p_client_id: toDbId(clientId), [valueName]: on }, session),
  };
}
