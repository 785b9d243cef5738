/*
 * Shows the programs a client has been given or has bought and lets the coach give, replace or
 * build one. Two sheets work in turn: the first offers existing programs or the start of a new
 * one, the second builds the new one, and both end in the same give function. The id of the
 * assignment being replaced is kept in the first sheet's record and decides whether that function
 * replaces or adds.
 */
import { createId } from '@/core/ids/createId';
import { sortedByName } from '@/core/text/sortedByName';
import { newBlankProgram } from '@/model/programs/newProgram';
import type { Client } from '@/model/records/client';
import { ClientProgramsPanel } from '@/programs/client/ClientProgramsPanel';
import { GiveProgramSheet } from '@/programs/client/GiveProgramSheet';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useToast } from '@/ui/notices/ToastProvider';
import { CardSection } from './CardSection';

/**
 * Loaded by a dynamic import, so the building dialog is not among this module's static imports.
 */
const ProgramForClientDialog = lazySheet(
  async () => (await import('@/programs/client/ProgramForClientDialog')).ProgramForClientDialog,
);

const SLICES = ['programs', 'programAssignments', 'programPurchases'] as const;

export function ClientProgramsSection({ client }: { readonly client: Client }) {
  const { programs, programAssignments, programPurchases } = useAppSlices(SLICES);
  const actions = useAppActions();
  const { showToast } = useToast();
  // A null replacedId means that a further program is given; an id means that this assignment is
  // to be exchanged.
  const giving = useRecordSheet<{ replacedId: string | null }>();
  const building = useRecordSheet<{ programId: string | null }>();

  const assignments = programAssignments.filter(({ clientId }) => clientId === client.id);
  const bought = programPurchases.filter(({ clientId, status }) => clientId === client.id && status === 'active');
  // Programs that the client already has are left out of the choices. If he was assigned A and has
  // an active purchase of B, only programs other than A and B are offered; a purchase in another
  // status does not hide its program.
  const owned = new Set([...assignments, ...bought].map(({ programId }) => programId));
  // Also read when give is called from the building dialog, after build has closed the first
  // sheet. The record therefore has to outlive the closing, or a replacement by a newly built
  // program would turn into an addition.
  const replacedId = giving.record?.replacedId;
  const archived = client.status === 'archived';

  // Called from either sheet, so it closes both; for the one that is not open this has no visible
  // purpose but spares the callers a distinction.
  function give(programId: string) {
    if (replacedId) actions.replaceClientProgram(replacedId, client.id, programId);
    else actions.assignClientProgram(client.id, programId);
    giving.close();
    building.close();
    showToast('Программа выдана');
  }

  // Moves from the choice to the building dialog. A blank program is put into the store first, so
  // that the dialog receives the id of a program that is already there; for a template the id is
  // null and no program is added at this point.
  function build(kind: 'blank' | 'template') {
    const blank = kind === 'blank' ? newBlankProgram(createId) : null;
    if (blank) actions.addProgram(blank);
    giving.close();
    building.show({ programId: blank?.id ?? null });
  }

  return (
    <CardSection
      icon="programs"
      title="Программы клиента"
      note="Без расписания"
      testId="client-programs"
      padded
      action={
        !archived && (
          <Button
            variant="secondary"
            size="sm"
            data-testid="client-programs-assign"
            onClick={() => giving.show({ replacedId: null })}
          >
            Выдать
          </Button>
        )
      }
    >
      <ClientProgramsPanel
        assignments={assignments}
        bought={bought}
        programs={programs}
        selfWorkouts={client.selfWorkouts === true}
        archived={archived}
        onReplace={(assignmentId) => giving.show({ replacedId: assignmentId })}
        onUnassign={actions.unassignClientProgram}
        onRefund={actions.refundProgramPurchase}
        onEnableSelfWorkouts={() => actions.setClientSwitches(client.id, { selfWorkouts: true })}
      />
      <GiveProgramSheet
        open={giving.open}
        replacing={Boolean(replacedId)}
        choices={sortedByName(programs.filter(({ id }) => !owned.has(id)))}
        onChoose={give}
        onCreate={build}
        onClose={giving.close}
      />
      <ProgramForClientDialog
        open={building.open}
        clientName={client.name}
        programId={building.record?.programId ?? null}
        onAssign={give}
        onClose={building.close}
      />
    </CardSection>
  );
}
