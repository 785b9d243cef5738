import { isClosedContract } from '@/model/money/contracts/contractIndex';
import type { PackageView } from '@/model/money/packages/packageLists';
import { ContractRecord } from './ContractRecord';
import { OpenContract } from './OpenContract';
import './ContractCard.css';

interface ContractCardProps {
  readonly display: PackageView;
  /** A line above it, for every card of a list but the first. */
  readonly separator?: boolean | undefined;
}

/** One package of a client: a cockpit while it is open, a record once it has ended. */
export function ContractCard({ display, separator }: ContractCardProps) {
  return (
    <>
      {separator && <hr />}
      {isClosedContract(display.contract) ? (
        <ContractRecord contract={display.contract} />
      ) : (
        <OpenContract display={display} />
      )}
    </>
  );
}
