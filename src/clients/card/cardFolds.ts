import { createContext, type Dispatch, type SetStateAction, useContext } from 'react';

/** What the coach has folded or unfolded in a card. It holds for the next card that he opens, too. */
export const INITIAL_FOLDS = { financeOpen: true, historyOpen: true, historyWhole: false };

type CardFolds = typeof INITIAL_FOLDS;

export const CardFoldsContext = createContext<readonly [CardFolds, Dispatch<SetStateAction<CardFolds>>]>([
  INITIAL_FOLDS,
  () => {},
]);

export function useCardFold(name: keyof CardFolds) {
  const [folds, setFolds] = useContext(CardFoldsContext);
  return [folds[name], (value: boolean) => setFolds((held) => ({ ...held, [name]: value }))] as const;
}
