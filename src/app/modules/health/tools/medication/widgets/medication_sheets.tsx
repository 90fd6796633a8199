import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { type Close, nav } from '@/app/core/navigation/navigator';
import { halfWidth } from '@/app/core/utils/typed_text';
import { PrimaryBtn } from '@/app/core/widgets/button/primary_btn';
import { FormRow } from '@/app/core/widgets/element/form_row';
import { TextController } from '@/app/core/widgets/element/text_controller';
import { askOption } from '@/app/core/widgets/option_sheet';
import { PickerSheet } from '@/app/core/widgets/picker_sheet';
import { Switch } from '@/app/core/widgets/switch';
import { choiceLabel, medicationChoices, readAmount } from '../controllers/medication_form';
import css from './medication_sheets.module.css';

const usualThreshold = 3;

interface Dose {
  dose: string;
  /** A value of the server's dictionary. */
  unit: string;
}

interface StockAlert {
  enabled: boolean;
  threshold: number;
}

/** Asks how much is taken at once. */
export const askDose = (dose: Dose) =>
  nav.sheet<Dose>((close) => <DoseSheet before={dose} close={close} />, { pullable: false });

/** Asks whether to warn about a low stock, and from which amount on. */
export const askStockAlert = (alert: StockAlert & { unit: string }) =>
  nav.sheet<StockAlert>((close) => <StockAlertSheet before={alert} close={close} />, { pullable: false });

interface FrameProps {
  title: string;
  onReset: () => void;
  onConfirm: () => void;
  children: ReactNode;
}

const Sheet = ({ title, onReset, onConfirm, children }: FrameProps) => (
  <PickerSheet
    title={title}
    fitsContent
    footer={
      <footer className={css.buttons}>
        <PrimaryBtn text="重置" size="big" look="quiet" onTap={onReset} />
        <PrimaryBtn text="确定" size="big" onTap={onConfirm} />
      </footer>
    }
  >
    <div className={css.rows}>{children}</div>
  </PickerSheet>
);

const DoseSheet = observer(function DoseSheet({ before, close }: { before: Dose; close: Close<Dose> }) {
  const [dose] = useState(() => new TextController(before.dose));
  const [unit, setUnit] = useState(before.unit);
  const chooseUnit = async () =>
    setUnit(
      (await askOption({ title: '剂量单位', options: medicationChoices.doseUnit, chosen: unit })) ?? unit,
    );
  const reset = () => {
    dose.clear();
    setUnit('');
  };
  return (
    <Sheet
      title="单次剂量"
      onReset={reset}
      onConfirm={() => close({ dose: halfWidth(dose.text).trim(), unit })}
    >
      <FormRow label="剂量" controller={dose} maxLength={10} />
      <FormRow label="剂量单位" value={choiceLabel('doseUnit', unit)} onTap={chooseUnit} />
    </Sheet>
  );
});

interface StockAlertProps {
  before: StockAlert & { unit: string };
  close: Close<StockAlert>;
}

const StockAlertSheet = observer(function StockAlertSheet({ before, close }: StockAlertProps) {
  const [threshold] = useState(() => new TextController(String(before.threshold)));
  const [enabled, setEnabled] = useState(before.enabled);
  const reset = () => {
    threshold.text = String(usualThreshold);
    setEnabled(true);
  };
  const confirm = () => close({ enabled, threshold: readAmount(threshold.text) ?? usualThreshold });
  return (
    <Sheet title="库存预警" onReset={reset} onConfirm={confirm}>
      <FormRow label="低库存预警">
        <Switch label="低库存预警" checked={enabled} onChange={setEnabled} />
      </FormRow>
      <FormRow
        label="预警药量"
        controller={threshold}
        hintText={String(usualThreshold)}
        keyboardType="decimal"
        maxLength={6}
      >
        <span>{before.unit}</span>
      </FormRow>
      <p>剩余药量低于此值时发出预警</p>
    </Sheet>
  );
});
