package corvel;

public class BSound {
}
